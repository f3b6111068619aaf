/*
 * Reads and writes whole files through POSIX calls, finds the game's folders, and checks that a
 * path stays below a folder. Descriptor closes its file on each way out of a function. GameFolders
 * looks for the folders at its first call and then hands out one shared object that callers may
 * change.
 */
#include "engine/device/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace engine {
namespace {

std::error_code LastError() {
  return {errno, std::generic_category()};
}

struct Descriptor {
  int fd;
  ~Descriptor() {
    if (fd >= 0) close(fd);
  }
};

// write may take fewer bytes than it was given, so the loop goes on with the rest. fsync comes
// before the rename in WriteFile; otherwise a crash could leave the new name on a file without its
// bytes.
std::error_code WriteAll(int fd, std::string_view bytes) {
  while (!bytes.empty()) {
    const auto put = write(fd, bytes.data(), bytes.size());
    if (put < 0 && errno == EINTR) continue;
    if (put < 0) return LastError();
    bytes.remove_prefix(static_cast<std::size_t>(put));
  }
  return fsync(fd) == 0 ? std::error_code() : LastError();
}

// The build folder lies somewhere below the one that has the content.
std::filesystem::path ContentAbove(std::filesystem::path folder) {
  std::error_code error;
  for (; folder.has_relative_path(); folder = folder.parent_path())
    if (std::filesystem::is_directory(folder / "content/layouts", error)) return folder / "content";
  return "content";
}

}  // namespace

// An installed game has all of its content in one folder.
Folders& GameFolders() {
  // A program at /opt/fun/bin/game looks for /opt/fun/share/games/game. Without that folder it
  // searches upwards from /opt/fun for content/layouts.
  static Folders folders = [] {
    std::error_code error;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    const auto above = program.parent_path().parent_path();
    const auto installed = above / "share/games" / program.filename();
    if (std::filesystem::is_directory(installed, error)) return Folders{.content = installed, .packed = installed};
    return Folders{.content = ContentAbove(above), .packed = above / "content"};
  }();
  return folders;
}

std::optional<std::string> ReadFile(const std::filesystem::path& file, std::size_t largest) {
  const Descriptor in{open(file.c_str(), O_RDONLY | O_CLOEXEC)};
  struct stat facts {};
  if (in.fd < 0 || fstat(in.fd, &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
  const auto size = static_cast<std::size_t>(facts.st_size);
  if (size > largest) return std::nullopt;
  std::string bytes(size, '\0');
  for (std::size_t done = 0; done < size;) {
    const auto got = read(in.fd, bytes.data() + done, size - done);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return std::nullopt;
    // The file has shrunk since fstat: what came is kept, without the zeros behind it.
    if (got == 0) bytes.resize(done);
    if (got == 0) break;
    done += static_cast<std::size_t>(got);
  }
  return bytes;
}

bool IsOutOfReach(const std::filesystem::path& file) {
  const Descriptor in{open(file.c_str(), O_RDONLY | O_CLOEXEC)};
  // A file that isn't there, or whose path leads through something that is no folder, doesn't
  // count as out of reach.
  return in.fd < 0 && errno != ENOENT && errno != ENOTDIR;
}

std::error_code WriteFile(const std::filesystem::path& file, std::string_view bytes) {
  std::error_code error;
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path(), error);
  if (error) return error;
  std::filesystem::path part = file;
  part += ".part";
  {
    const Descriptor out{open(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)};
    if (out.fd < 0) return LastError();
    error = WriteAll(out.fd, bytes);
  }
  if (!error) std::filesystem::rename(part, file, error);
  if (error) unlink(part.c_str());  // on a full disk others need its place
  return error;
}

std::optional<std::filesystem::path> Below(const std::filesystem::path& folder, std::string_view relative) {
  const std::filesystem::path wanted(relative);
  if (relative.empty() || wanted.is_absolute() || relative.find('\0') != relative.npos) return std::nullopt;
  for (const auto& part : wanted)
    if (part == "..") return std::nullopt;
  std::error_code error;
  const auto root = std::filesystem::weakly_canonical(folder, error);
  if (error) return std::nullopt;
  // Follows the links in whatever part of the path exists, so a new file passes too. With "out"
  // linked to /etc, out/passwd becomes /etc/passwd, and the way there from the root starts with
  // "..".
  const auto full = std::filesystem::weakly_canonical(root / wanted, error);
  if (error) return std::nullopt;
  const auto inside = full.lexically_relative(root);
  if (inside.empty() || inside == "." || *inside.begin() == "..") return std::nullopt;
  // The path is given back as it was asked for, with its links unresolved.
  return folder / wanted;
}

}  // namespace engine
