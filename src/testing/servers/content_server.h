// A packed layer of content, a content server and a gateway, all of the test's own.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <string>

#include "assets/files/ext_files.h"
#include "assets/files/hash.h"
#include "engine/base/log.h"
#include "engine/device/files.h"
#include "net/http_client.h"
#include "records/autogen_bundle.h"
#include "records/json.h"
#include "records/net/account_calls.h"
#include "testing/scratch_folder.h"
#include "testing/servers/scripted_gateway.h"

namespace game {

namespace fs = std::filesystem;
using Reply = LoopbackServer::Reply;

// Size and checksum are taken from the given bytes, so a manifest made from other bytes than those
// served describes a damaged file. Items follow the map's order, by path.
inline ConfExtFilesManifest Manifest(std::string version, const std::map<std::string, std::string>& files) {
  ConfExtFilesManifest manifest;
  manifest.version = std::move(version);
  for (const auto& [path, bytes] : files) {
    ConfExtFilesManifestItem& item = manifest.items.emplace_back();
    item.path = path;
    item.crc = Hash::CRC32(bytes);
    item.size = std::uint32_t(bytes.size());
  }
  return manifest;
}

struct ExtFilesTest : testing::Test {
  ExtFilesTest()
      : server([this](const auto& request) { return Answer(request); }),
        client(
            frames.http, server.Url("/gateway"), "v", "1", [] { return 0.f; }, AutogenBundle::createById) {
    // The folders are global, so the old ones are kept before they are replaced. The packed layer
    // is written here, but ExtFiles starts only with Start, which lets a test change files or
    // switches first.
    kept = GameFolders();
    GameFolders().packed = folder / "packed";
    GameFolders().data = folder / "data";
    FileDownload::http = &frames.http;
    Pack("ext_files", Manifest("1.0.0", {{"a", "old a"}, {"b", "old b"}}), {{"a", "old a"}, {"b", "old b"}});
    Pack(ExtFiles::PlatformSpecificTrackId, Manifest("1.0.0", {}), {});
    Pack("on_demand_files", Manifest("1.0.0", {}), {});
  }
  ~ExtFilesTest() override {
    // Runs while the members still live: the global pointer into frames is cleared before frames
    // goes.
    ExtFiles::Init("", false, {});
    FileDownload::http = nullptr;
    GameFolders() = kept;
  }

  void Pack(const std::string& track, const ConfExtFilesManifest& manifest,
            const std::map<std::string, std::string>& files) {
    WriteFile(folder / "packed" / track / "manifest.json", ToJson(manifest));
    for (const auto& [path, bytes] : files) WriteFile(folder / "packed" / track / path, bytes);
  }
  void Start() { ExtFiles::Init(server.Url("/vellum"), true, {}); }
  void Offer(const std::string& version, std::map<std::string, std::string> files) {
    // The manifest must be made before the files are moved away.
    remote = Manifest(version, files);
    content = std::move(files);
  }

  Reply Answer(const LoopbackServer::Request& request) {
    // Any call to the gateway is answered as a request for the latest manifest.
    if (request.target == "/gateway") {
      RPC_RSP_GET_LATEST_EXTFILES response;
      response.manifest = remote;
      return {.body = ReplyBytes(RPC_GET_LATEST_EXTFILES::CODE, response)};
    }
    // Only the last part of the target counts: a request ending in /x/a looks up a. Files to be
    // offered therefore need names without folders.
    const std::string path = request.target.substr(request.target.rfind('/') + 1);
    if (!content.contains(path)) return {.status = 404, .body = "no such file"};
    // With sends_ranges off, HEAD is still answered with range support while GET gets the whole
    // file.
    const bool is_part = knows_ranges && (sends_ranges || request.method == "HEAD");
    Reply reply = is_part ? ServeFile(request, content[path]) : Reply{.body = content[path]};
    if (request.method == "GET") {
      // Counts downloads of files that exist; HEAD requests and 404 replies are left out. A
      // positive cut applies to each GET until the test resets it.
      ++served;
      if (cut > 0) reply.cut_after = cut;
    }
    return reply;
  }

  ExtFiles::SyncResult Sync() {
    auto task = ExtFiles::BuiltIn().Sync(client, {});
    // The sync moves on only while frames run, so they are run here until it is done.
    EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
    return task.Take();
  }
  static std::string Read(const std::string& path) {
    // A missing file reads as none, so tests should not use that word as content.
    const auto stream = ExtFiles::GetStream(path);
    if (!stream) return "none";
    std::string text(std::size_t(stream->Length()), '\0');
    stream->Read(text.data(), text.size());
    return text;
  }

  // The order of the members matters: the client is built from frames and server, and the server's
  // answers read content, remote and the switches. Being declared later, server and client are
  // also destroyed first.
  Frames frames;
  const ScratchFolder folder;
  Folders kept;
  std::map<std::string, std::string> content;
  ConfExtFilesManifest remote;
  int served = 0;
  long cut = 0;
  bool knows_ranges = true;
  bool sends_ranges = true;  // false: it only promises them
  LoopbackServer server;
  HttpClient client;
  Subscription quiet = ListenToLog([](const LogEvent&) {});
};

}  // namespace game
