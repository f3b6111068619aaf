/*
 * Repacks a bundle with another compression and remembers, in the preferences, the checksums of
 * the bundle and of its copy. RecompressBundle extracts the bundle to a "~" file, repacks that
 * into an "_out" file on a worker, moves the result to its place and saves the pair of checksums.
 * GetRecompressedPath later loads the pair and hands out the copy only when both checksums still
 * match. A checksum of 0 stands for "none" throughout, so a failed run leaves a summary that
 * lookups refuse.
 */
#include "assets/bundles/asset_bundle_recompression.h"

#include <filesystem>
#include <memory>

#include "assets/files/ext_files.h"
#include "assets/files/hash.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/time/profiling_timer.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "records/content/bundles.h"

namespace game {
namespace {

// RecompressFile gives an empty text when all went well, else the reason.
std::string RecompressFile(const std::string& from, const std::string& to, Package::Compression compression) {
  const auto package = Package::Read(from);
  const auto bytes = package ? package->Repack(compression) : std::nullopt;
  // Both a file that can't be read as a package and one that can't be repacked end here, so
  // nothing is written for either.
  if (!bytes) return "it is no bundle, or a broken one";
  const std::error_code error = WriteFile(to, *bytes);
  return error ? error.message() : "";
}

// A number that doesn't fit into 32 bits becomes 0, which IsValid refuses: both -1 and 4294967296
// give 0, while 4294967295 is kept.
std::uint32_t ChecksumIn(const Data& value) {
  return value.Number() >= 0 && value.Number() <= UINT32_MAX ? std::uint32_t(value.Number()) : 0;
}

}  // namespace

std::optional<std::string> AssetBundleRecompression::GetRecompressedPath(const std::string& from_rel_path) {
  const Summary summary = LoadSummary(from_rel_path);
  // The validity test comes first because LookupCRC32 throws for a path that no manifest lists; a
  // bundle without a saved copy never gets that far.
  if (!summary.IsValid() || summary.src_crc != ExtFiles::LookupCRC32(from_rel_path)) return std::nullopt;
  const std::string dst_path = GetDstPath(from_rel_path);
  if (!ExtFiles::OnDemand().FileCheckIntegrity(dst_path, summary.dst_crc)) return std::nullopt;
  return dst_path;
}

Task<bool> AssetBundleRecompression::RecompressBundle(std::string from_rel_path, EnumAssetBundleCompression target) {
  const ProfilingTimer timer(Format("RecompressBundle {0} -> {1}", {from_rel_path, int(target)}));
  const std::string dst_path = GetDstPath(from_rel_path);
  const std::string tmp_path = dst_path + "~", out_path = dst_path + "_out";
  // The addresses are compared, as each track is a single object. Only an absent on-demand bundle
  // ends quietly; any other absent one makes ExtractTmpBundle throw, which is logged below.
  const bool is_on_demand = &ExtFiles::Lookup(from_rel_path) == &ExtFiles::OnDemand();
  if (is_on_demand && !ExtFiles::Exists(from_rel_path)) co_return false;  // it is not downloaded yet

  Summary summary;
  try {
    summary.src_crc = ExtFiles::LookupCRC32(from_rel_path);  // first: a sync may bring a new one during the copy
    co_await ExtractTmpBundle(from_rel_path, tmp_path);
  } catch (const std::exception& failure) {
    Log::Error(Format("Failed to create tmp file for recompressed bundles: {0}", {failure.what()}));
    std::error_code none;
    std::filesystem::remove(tmp_path, none);  // a part of it may fill the disk
    co_return false;
  }

  // The paths are captured by value, so the worker uses nothing that belongs to this coroutine.
  auto recompress = [=, to = ToBuildCompression(target)] { return RecompressFile(tmp_path, out_path, to); };
  const std::string failure = co_await OnWorker(recompress);
  std::error_code error;
  std::filesystem::remove(tmp_path, error);
  if (error) Log::Error("Failed to delete tmp file for recompressed bundles: " + tmp_path + ", " + error.message());

  if (!failure.empty())
    Log::Error("Recompress bundle to " + dst_path + " failed, result: " + failure);
  else if (PutInPlace(out_path, dst_path))
    summary.dst_crc = Hash::CRC32File(dst_path).value_or(0);
  // Saved after a failure, too. dst_crc is then still 0, so the old summary can't vouch for a copy
  // that PutInPlace may already have deleted.
  SaveSummary(from_rel_path, summary);
  co_return summary.dst_crc != 0;
}

// The stream is looked up before the work moves to the worker, and the lambda shares its ownership
// until the copy is done. Failures come out as exceptions, which RecompressBundle turns into
// false.
Task<void> AssetBundleRecompression::ExtractTmpBundle(std::string from_rel_path, std::string tmp_path) {
  std::filesystem::create_directories(std::filesystem::path(tmp_path).parent_path());
  const std::shared_ptr<Stream> source = ExtFiles::GetStream(from_rel_path);
  if (!source) throw Error("There is no file " + from_rel_path);
  auto copy = [source, tmp_path] {
    const auto destination = FileStream::Open(tmp_path, FileStream::Mode::CREATE);
    if (!destination) throw Error("Can't write " + tmp_path);
    CopyToEx(*source, *destination);
    destination->Close();
  };
  co_await OnWorker(copy);
}

bool AssetBundleRecompression::PutInPlace(const std::string& out_path, const std::string& dst_path) {
  std::error_code error;
  // Removing a file that isn't there is no error, so the first copy of a bundle passes this step.
  // If the rename then fails, no copy is left at dst_path.
  std::filesystem::remove(dst_path, error);
  if (error) {
    Log::Error("Failed to delete prev file for recompressed bundles: " + dst_path + ", " + error.message());
    return false;
  }
  std::filesystem::rename(out_path, dst_path, error);
  if (error)
    Log::Error("Failed to move dst file for recompressed bundles: " + out_path + " -> " + dst_path + ", " +
               error.message());
  return !error;
}

// An Error on the way gives two zeros, which means the same as no copy at all.
AssetBundleRecompression::Summary AssetBundleRecompression::LoadSummary(const std::string& from_rel_path) {
  try {
    const Data stored = Data::Parse(Preferences::Get().GetString(GetPrefKey(from_rel_path), "{}"));
    return {ChecksumIn(stored["src_crc"]), ChecksumIn(stored["dst_crc"])};
  } catch (const Error&) {
    return {};
  }
}

// Writes the text that LoadSummary parses: the checksums 17 and 42 become
// {"src_crc":17,"dst_crc":42}.
void AssetBundleRecompression::SaveSummary(const std::string& from_rel_path, const Summary& summary) {
  Preferences::Get().SetString(GetPrefKey(from_rel_path), "{\"src_crc\":" + std::to_string(summary.src_crc) +
                                                              ",\"dst_crc\":" + std::to_string(summary.dst_crc) + "}");
}

std::string AssetBundleRecompression::GetDstPath(const std::string& from_rel_path) {
  const auto path = Below(GameFolders().temporary / "speedup_cache", from_rel_path);
  if (!path) throw Error("The bundle " + from_rel_path + " lies outside of its folder");
  return path->string();
}

// The key holds the checksum of the path, not the path itself, so it is short and made of plain
// characters whatever the path contains.
std::string AssetBundleRecompression::GetPrefKey(const std::string& from_rel_path) {
  return Format("AssetBundleRecompression_{0}", {std::to_string(Hash::CRC32(from_rel_path))});
}

Package::Compression AssetBundleRecompression::ToBuildCompression(EnumAssetBundleCompression target) {
  switch (target) {
    case EnumAssetBundleCompression::LZMAWhole: return Package::Compression::Small;
    case EnumAssetBundleCompression::LZ4ChunkBased: return Package::Compression::Fast;
    // Every other value, also one without a name in the enum, gives an uncompressed copy.
    default: return Package::Compression::None;
  }
}

}  // namespace game
