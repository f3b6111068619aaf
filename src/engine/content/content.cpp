/*
 * Finds and reads the game's files by name, from open packages or from folders, and makes and
 * reads the packages themselves. FindContent turns kind and path into one string, and the other
 * functions tell from its beginning whether it belongs to an open package or is a path on disk. A
 * package goes through Read, which loads only its list, then Open, which lets it be found, and
 * Close; Get fetches single files from the descriptor that stays open. The sizes a package states
 * are checked against limits before memory is taken for them.
 */
#include "engine/content/content.h"

#include <fcntl.h>
#include <lz4.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <charconv>
#include <unordered_map>
#include <vector>

#include "engine/device/audio.h"
#include "engine/device/files.h"
#include "engine/drawing/sprite.h"

namespace engine {
namespace {

// A package is the mark, the length of its list in eight bytes (lowest first), the list with a line for each file, its
// size and its name, and then the files. The mark tells the compression; a compressed file begins with its own length.
constexpr std::string_view MARKS[] = {"HOUSEPKG", "HOUSEPK4", "HOUSEPKZ"};
// Eight bytes of mark and eight of length.
constexpr std::size_t HEADER = 16;
constexpr std::uint64_t LONGEST_LIST = 64 << 20;
// Also keeps the sizes handed to LZ4 for expanding within an int.
constexpr std::uint64_t LARGEST_PACKED_FILE = 1 << 30;

// In the order of opening. It has no lock, so Open and Close must not overlap a lookup on another
// thread.
std::vector<Package*> open_packages;

// pread may give less than was asked, so this goes on until all is there; the end of the file
// before that is a failure. It leaves the descriptor's own position alone, so reads do not disturb
// each other.
bool ReadAt(int descriptor, std::uint64_t at, char* to, std::size_t size) {
  while (size > 0) {
    const auto got = pread(descriptor, to, size, static_cast<off_t>(at));
    if (got < 0 && errno == EINTR) continue;
    if (got <= 0) return false;
    to += got;
    at += static_cast<std::uint64_t>(got);
    size -= static_cast<std::size_t>(got);
  }
  return true;
}

std::string LengthBytes(std::uint64_t length) {
  std::string bytes;
  for (int i = 0; i < 8; ++i) bytes += static_cast<char>(length >> (8 * i) & 0xff);
  return bytes;
}

std::uint64_t LengthAt(const char* bytes) {
  std::uint64_t length = 0;
  // Goes from the highest byte down: the bytes 2, 1 and six zeros give 258. The cast keeps a byte
  // above 127 from turning negative.
  for (int i = 7; i >= 0; --i) length = length << 8 | static_cast<std::uint8_t>(bytes[i]);
  return length;
}

std::string Compressed(const std::string& bytes, Package::Compression compression) {
  if (compression == Package::Compression::None) return bytes;
  // Room for the worst case of either compression; the string is cut to the true size afterwards.
  uLongf size = std::max<uLongf>(compressBound(bytes.size()), LZ4_COMPRESSBOUND(bytes.size()));
  std::string packed(size, '\0');
  if (compression == Package::Compression::Fast)
    size = uLongf(LZ4_compress_default(bytes.data(), packed.data(), int(bytes.size()), int(size)));
  else
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
              bytes.size(), Z_BEST_COMPRESSION);
  packed.resize(size);
  return LengthBytes(bytes.size()) + packed;
}

std::optional<std::string> Expanded(std::string_view packed, Package::Compression compression, std::size_t largest) {
  constexpr std::uint64_t BEST_RATIO = 1100;  // neither compression reaches it
  if (packed.size() < 8) return std::nullopt;
  const std::uint64_t length = LengthAt(packed.data());
  packed.remove_prefix(8);
  // The stated length is checked before the string is made, so a broken file cannot ask for more
  // than its size could yield: ten packed bytes allow at most 11000.
  if (length > std::min<std::uint64_t>({largest, LARGEST_PACKED_FILE, packed.size() * BEST_RATIO})) return std::nullopt;
  std::string bytes(length, '\0');
  if (length == 0) return bytes;
  uLongf size = length;
  if (compression == Package::Compression::Fast)
    size = uLongf(LZ4_decompress_safe(packed.data(), bytes.data(), int(packed.size()), int(length)));
  else if (uncompress(reinterpret_cast<Bytef*>(bytes.data()), &size, reinterpret_cast<const Bytef*>(packed.data()),
                      packed.size()) != Z_OK)
    return std::nullopt;
  // LZ4 reports failure with a negative number, which turns into a huge one in uLongf and so never
  // equals the length.
  return size == length ? std::optional(std::move(bytes)) : std::nullopt;
}

const Package* PackageOf(const std::string& file) {
  const auto found =
      std::ranges::find_if(open_packages, [&](Package* package) { return file.starts_with(package->Root()); });
  return found == open_packages.end() ? nullptr : *found;
}

std::string_view NameIn(const Package& package, const std::string& file) {
  // The view points into `file` and lasts only as long as that string.
  return std::string_view(file).substr(package.Root().size());
}

// Following links takes longer than building what is found, so the answers are kept.
const std::string& PlaceInFolder(std::string_view kind, const std::string& name) {
  thread_local std::filesystem::path folder;
  thread_local std::unordered_map<std::string, std::string> places;
  // Another content folder makes all kept answers wrong. Each thread has its own, so no lock is
  // needed.
  if (folder.native() != GameFolders().content.native()) {
    folder = GameFolders().content;
    places.clear();
  }
  const auto [place, is_new] = places.try_emplace(std::string(kind) + "/" + name);
  if (is_new) {
    std::error_code error;
    auto file = Below(GameFolders().packed / kind, name);  // what the build makes, as it does music
    // Without a built file the answer is the place in the content folder, whether or not anything
    // is there. Should that lead out of the folder, the empty string is kept as the answer.
    if (!file || !std::filesystem::is_regular_file(*file, error)) file = Below(folder / kind, name);
    if (file) place->second = file->string();
  }
  return place->second;
}

}  // namespace

std::string FindContent(std::string_view kind, std::string_view path, std::string_view extension) {
  if (path.empty()) return {};
  const std::string name = std::string(path) + std::string(extension);
  if (!open_packages.empty()) {
    const std::string packed = std::string(kind) + "/" + name;
    // The package opened last wins, so a later one can replace single files of an earlier one.
    for (auto package = open_packages.rbegin(); package != open_packages.rend(); ++package)
      if ((*package)->Has(packed)) return (*package)->Root() + packed;
  }
  return PlaceInFolder(kind, name);
}

bool IsPacked(const std::string& file) {
  return PackageOf(file) != nullptr;
}

bool HasContent(const std::string& file) {
  std::error_code error;
  // A name with a package's root is looked up in that package alone, never in the folders.
  if (const Package* package = PackageOf(file)) return package->Has(NameIn(*package, file));
  return !file.empty() && std::filesystem::is_regular_file(file, error);
}

std::optional<std::string> ReadContent(const std::string& file, std::size_t largest) {
  const Package* package = PackageOf(file);
  return package ? package->Get(NameIn(*package, file), largest) : ReadFile(file, largest);
}

std::string Package::Pack(const std::map<std::string, std::string>& contents, Compression compression) {
  std::string list, bytes;
  for (const auto& [name, content] : contents) {
    const std::string stored = Compressed(content, compression);
    // The list gives stored sizes, including the length before a compressed file, but no places.
    // Those follow from adding up the sizes, so list and files must keep the same order. A name
    // must not contain a line break.
    list += std::to_string(stored.size()) + ' ' + name + '\n';
    bytes += stored;
  }
  // MARKS and Compression must stay in the same order, as Read also turns the place of the mark
  // back into the compression.
  return std::string(MARKS[int(compression)]) + LengthBytes(list.size()) + list + bytes;
}

std::optional<std::string> Package::Repack(Compression compression) const {
  std::map<std::string, std::string> contents;
  for (const auto& [name, place] : places_) {
    auto content = Get(name);
    if (!content) return std::nullopt;
    contents[name] = std::move(*content);
  }
  return Pack(contents, compression);
}

std::unique_ptr<Package> Package::Read(const std::filesystem::path& file) {
  std::unique_ptr<Package> package(new Package);
  std::error_code error;
  package->written_at_ =
      std::filesystem::last_write_time(file, error);  // before it is opened, so that no change is missed
  package->descriptor_ = open(file.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat facts {};
  char header[HEADER];
  // On any early return from here the destructor closes the descriptor.
  if (package->descriptor_ < 0 || fstat(package->descriptor_, &facts) != 0 ||
      !ReadAt(package->descriptor_, 0, header, HEADER))
    return nullptr;
  const auto* mark = std::ranges::find(MARKS, std::string_view(header, 8));
  if (mark == std::end(MARKS)) return nullptr;
  package->compression_ = Compression(mark - MARKS);

  const std::uint64_t length = LengthAt(header + 8);
  const auto rest = static_cast<std::uint64_t>(facts.st_size) - HEADER;
  if (length > std::min(rest, LONGEST_LIST)) return nullptr;
  std::string list(length, '\0');
  if (!ReadAt(package->descriptor_, HEADER, list.data(), list.size())) return nullptr;
  if (!package->FindPlaces(list, HEADER + length, rest - length)) return nullptr;
  // Atomic because packages may be read on several threads. A root looks like "shop.pkg#3/"; its
  // closing slash keeps number 1 from matching the names of number 12.
  static std::atomic<int> number = 0;
  package->root_ = file.string() + "#" + std::to_string(++number) + "/";
  return package;
}

bool Package::FindPlaces(std::string_view list, std::uint64_t at, std::uint64_t left) {
  while (!list.empty()) {
    const std::size_t end = list.find('\n');
    std::uint64_t size = 0;
    const auto [name, error] = std::from_chars(list.data(), list.data() + std::min(end, list.size()), size);
    // The missing line end is tested first, so *name is at worst the line break. One bad line, or
    // a size beyond the bytes left, refuses the whole package.
    if (end == list.npos || error != std::errc() || *name != ' ' || size > left) return false;
    // With the files starting at 56, sizes of 100 and 30 give the places 56 and 156. If a name
    // comes twice the first entry stays, but the bytes of the second are still counted.
    places_.emplace(std::string(name + 1, list.data() + end), Place{at, size});
    at += size;
    left -= size;
    list.remove_prefix(end + 1);
  }
  return true;
}

Package::~Package() {
  // Takes the package off the list, so that no pointer to it is left behind. What was made from it
  // stays.
  Close(false);
  if (descriptor_ >= 0) close(descriptor_);
}

void Package::Open() {
  // Listed before the call below, so that a picture sought again after it can be found here.
  open_packages.push_back(this);
  Sprite::ForgetAbsent();
}

void Package::Close(bool with_objects) {
  // A package that is not open is left at that, so Close(true) after Close(false) takes no
  // objects.
  if (std::erase(open_packages, this) == 0) return;
  Sprite::ForgetFrom(root_, with_objects);
  if (with_objects) AudioClip::DestroyFrom(root_);
}

std::optional<std::string> Package::Get(std::string_view name, std::size_t largest) const {
  const auto place = places_.find(name);
  const bool is_plain = compression_ == Compression::None;
  // In a compressed package the stored size says little about `largest`, as a tiny file grows by
  // its length bytes. It is held to the general limit here, and Expanded checks the true length.
  if (place == places_.end() || place->second.size > (is_plain ? largest : LARGEST_PACKED_FILE)) return std::nullopt;
  std::string bytes(place->second.size, '\0');
  if (!ReadAt(descriptor_, place->second.at, bytes.data(), bytes.size())) return std::nullopt;
  if (is_plain) return bytes;
  return Expanded(bytes, compression_, largest);
}

}  // namespace engine
