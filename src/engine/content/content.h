// Content is what the game shows and plays, found by kind and path: "ui/shop" of the kind "layouts". It lies in files
// below the content folder, or below the folder of what the build made of it, and in packages, which hold many of them
// in one file and come before the folders while they are open.
#pragma once

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace engine {

// FindContent tells where a file is, for ReadContent and to be named to people, whether it exists or not. The answer is
// empty if the path leads out of its folder.
std::string FindContent(std::string_view kind, std::string_view path, std::string_view extension = ".json");
bool HasContent(const std::string& file);
bool IsPacked(const std::string& file);  // in an open package
std::optional<std::string> ReadContent(const std::string& file, std::size_t largest = std::size_t{1} << 30);

// `request_absent_picture` is asked once for each picture that something wants to show and that is absent. It answers
// whether the picture will come in a package.
inline std::function<bool(const std::string& path)> request_absent_picture;
// `request_absent_layout` is asked for a layout that another takes after and that is absent. It answers whether the
// layout is here now.
inline std::function<bool(const std::string& path)> request_absent_layout;

class Package {
 public:
  enum class Compression { None, Fast, Small };  // of each file by itself

  // Pack makes the bytes of a package from the contents of its files by their names, "layouts/ui/shop.json".
  static std::string Pack(const std::map<std::string, std::string>& contents,
                          Compression compression = Compression::None);
  // `Read` gives none if there is no such file or it is no package. It may run on any thread; nothing is found in the
  // package before it is opened.
  static std::unique_ptr<Package> Read(const std::filesystem::path& file);
  ~Package();

  void Open();
  // Close with objects also takes the pictures and sounds that were made of the package. Otherwise they stay for those
  // who have them.
  void Close(bool with_objects);

  // WrittenAt is when the package's file had last been written as it was read.
  std::filesystem::file_time_type WrittenAt() const { return written_at_; }
  // Root stands before the names of the package's files. Each package that is read has another one, so that caches
  // never take old for new.
  const std::string& Root() const { return root_; }
  bool Has(std::string_view name) const { return places_.contains(name); }
  std::optional<std::string> Get(std::string_view name, std::size_t largest = std::size_t{1} << 30) const;
  std::optional<std::string> Repack(Compression compression) const;  // none if one of its files is broken

 private:
  struct Place {
    std::uint64_t at = 0, size = 0;
  };

  Package() = default;
  bool FindPlaces(std::string_view list, std::uint64_t at, std::uint64_t left);

  int descriptor_ = -1;  // open all the time, so that a file put in its place changes nothing
  std::filesystem::file_time_type written_at_;
  std::map<std::string, Place, std::less<>> places_;
  std::string root_;
  Compression compression_ = Compression::None;
};

}  // namespace engine
