/*
 * Runs the download of game files against a test content server and checks what a reader gets
 * afterwards. A test usually calls Start, puts a manifest and contents on the server with Offer,
 * brings them with Sync or SyncExplicitFiles and looks at them through Read; another Start plays a
 * restart over the same folder. Fields of the fixture bend the server between steps: cut shortens
 * its answers, knows_ranges and sends_ranges change how it treats partial requests. The served
 * counter tells a file that was fetched from one that was there already.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "assets/files/patches.h"
#include "records/net/account_calls.h"
#include "testing/servers/content_server.h"
#include "testing/servers/lies.h"

namespace game {
namespace {

TEST_F(ExtFilesTest, TakesTheServersFilesAndKeepsThemOverARestart) {
  Start();
  EXPECT_EQ(Read("a"), "old a");
  Offer("1.0.5", {{"a", "new a"}, {"c", "c"}});
  const auto result = Sync();
  EXPECT_EQ(result.error, "");
  EXPECT_TRUE(result.new_content);
  // Five bytes of "new a" and one of "c". The manifest doesn't name b, which is still read from
  // the older files below.
  EXPECT_EQ(result.downloaded_size_bytes, 6);
  EXPECT_EQ(Read("a") + Read("b") + Read("c"), "new aold bc");
  Start();
  EXPECT_EQ(Read("a"), "new a");
  EXPECT_FALSE(Sync().new_content);
  // Damage to c alone takes the downloaded a away too: files of one manifest belong together, so a
  // mix of versions is never served.
  WriteFile(ExtFiles::BuiltIn().PathOverride("c"), "damaged");
  Start();
  EXPECT_EQ(Read("a"), "old a") << "a layer that is not whole goes";
}

TEST_F(ExtFilesTest, TakesADamagedManifestForNone) {
  for (const bool has_server : {true, false}) {
    // Written anew in each round, so the second Init meets a damaged manifest whatever the first
    // did with it.
    WriteFile(folder / "data/ext_files/manifest.json", "damaged");
    ExtFiles::Init(server.Url("/vellum"), has_server, {});
    EXPECT_EQ(Read("a"), "old a");
  }
}

TEST_F(ExtFilesTest, ReturnsToThePackedFilesWithTheServer) {
  Start();
  Offer("1.0.5", {{"a", "a mistake"}});
  EXPECT_EQ(Sync().error, "");
  EXPECT_EQ(Read("a"), "a mistake");
  // The version goes down from 1.0.5 to 1.0.0 and still counts as new content, once. Whoever
  // compares versions by order here would take the way back from the servers.
  Offer("1.0.0", {{"a", "old a"}, {"b", "old b"}});
  EXPECT_TRUE(Sync().new_content);
  EXPECT_EQ(Read("a"), "old a");
  EXPECT_FALSE(Sync().new_content);
}

TEST_F(ExtFilesTest, GoesOnWhereItBrokeOffAndServesTheOldFilesMeanwhile) {
  Start();
  const std::string large(100'000, 'x');
  Offer("1.0.5", {{"a", "new a"}, {"z", large + "z"}});
  // An answer now ends after 20,000 bytes. The small a comes whole, while z, of 100,001 bytes, is
  // left with 60,000 after three attempts.
  cut = 20'000;
  const auto broken = Sync();
  EXPECT_NE(broken.error, "");
  EXPECT_FALSE(broken.new_content);
  EXPECT_EQ(Read("a"), "old a");
  cut = 0;
  // Counts the second sync alone, which has to ask for nothing but the last 40,001 bytes of z.
  served = 0;
  EXPECT_EQ(Sync().error, "");
  EXPECT_EQ(served, 1) << "a has been there already";
  EXPECT_EQ(server.Requests().back().headers.at("range"), "bytes=60000-") << "three attempts brought 20,000 each";
  EXPECT_EQ(Read("z"), large + "z");
}

TEST_F(ExtFilesTest, BeginsAnewWhenTheServerPromisesARestAndSendsTheWhole) {
  using enum EnumFileDownloadMethod;
  sends_ranges = false;
  Offer("1.0.5", {{"a", std::string(3'000'000, 'x')}});
  for (const EnumFileDownloadMethod method : {HttpLibrary, EngineWebRequest}) {
    FileDownload::download_method = method;
    Start();
    // A manifest equal to the offered one and a partial "a~" look like a download that broke off
    // after two bytes. If the whole answer were appended to them, the file would have 3,000,002
    // bytes instead of 3,000,000.
    WriteFile(ExtFiles::BuiltIn().PathNew("manifest.json"), ToJson(remote));
    WriteFile(ExtFiles::BuiltIn().PathNew("a~"), "xx");
    EXPECT_EQ(Sync().error, "");
    // EXPECT_EQ would print megabytes on a failure.
    EXPECT_TRUE(Read("a") == content["a"]);
    fs::remove_all(folder / "data");
  }
}

TEST_F(ExtFilesTest, BringsFilesInChunksOrFromServersThatKnowNone) {
  std::string large;
  while (large.size() < 2'500'000) large += std::to_string(large.size());
  content["z"] = large;
  const std::string dest = (folder / "z").string();
  const auto download = [&](const char* name) {
    auto task =
        FileDownload::Download(server.Url("/") + name, dest, Hash::CRC32(large), std::uint32_t(large.size()), {});
    EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
    return task.Take().error;
  };
  FileDownload::download_method = EnumFileDownloadMethod::HttpLibrary;
  WriteFile(dest + "~", large.substr(0, 1000));
  EXPECT_EQ(download("z"), "");
  EXPECT_EQ(ReadFile(dest), large);
  // The first 1,000 bytes were there, and three requests brought the other 2,499,000 or so.
  EXPECT_EQ(served, 3);
  knows_ranges = false;
  // These bytes are no beginning of the file. Without ranges a single request brings the whole,
  // and the leftover must not stay in front of it.
  WriteFile(dest + "~", "something else");
  EXPECT_EQ(download("z"), "");
  EXPECT_EQ(served, 4);
  EXPECT_EQ(download("nowhere"), "Response 404. Server unreachable, or connection lost? Try again later.");
  knows_ranges = true;
  cut = 100;
  EXPECT_TRUE(download("z").starts_with("Response null (4)."));
  EXPECT_EQ(served, 8);
  // The method is shared by all downloads and outlives the test. The loops over both methods
  // elsewhere end with EngineWebRequest for the same effect.
  FileDownload::download_method = EnumFileDownloadMethod::EngineWebRequest;
}

TEST_F(ExtFilesTest, BringsNamedFilesAndGoesOnWithThemLater) {
  Start();
  ExtFiles& track = ExtFiles::OnDemand();
  const auto fetch = [&](std::vector<std::string> paths) {
    auto task = track.SyncExplicitFiles(client, std::move(paths), {});
    EXPECT_TRUE(frames.Until([&] { return task.IsDone(); }));
    return task.Take();
  };
  const std::string large(100'000, 'x');
  Offer("1.0.5", {{"fair", "fair"}, {"zoo", large}, {"circus", "circus"}});
  EXPECT_EQ(fetch({"fair"}).error, "");
  // Read gives "none" for a file that no layer has: circus is in the manifest, but nobody asked
  // for it.
  EXPECT_EQ(Read("fair") + Read("circus"), "fairnone");
  EXPECT_TRUE(track.CheckRemoteFilesInSync({"fair"}));
  EXPECT_FALSE(track.CheckRemoteFilesInSync({"fair", "zoo"}));
  cut = 20'000;
  EXPECT_NE(fetch({"zoo"}).error, "");
  cut = 0;
  EXPECT_EQ(fetch({"zoo"}).error, "");
  EXPECT_EQ(server.Requests().back().headers.at("range"), "bytes=60000-");
  EXPECT_EQ(Read("zoo"), large);

  // Fetching circus brings the new manifest along. The fair on disk is unchanged, yet its CRC is
  // now compared with that of "more".
  Offer("1.0.6", {{"fair", "more"}});
  EXPECT_EQ(fetch({"circus"}).error, "");
  EXPECT_FALSE(track.CheckRemoteFilesInSync({"fair"})) << "it was right for the manifest before";
}

TEST_F(ExtFilesTest, PutsANamedFileInPlaceThatAnEarlierStartHasLeftBesideIt) {
  Start();
  ExtFiles& track = ExtFiles::OnDemand();
  Offer("1.0.5", {{"fair", "fair"}});
  // The file and its manifest lie where a download puts them before they take effect. They match
  // the offer, so the sync moves the file without a request.
  WriteFile(track.PathNew("manifest.json"), ToJson(remote));
  WriteFile(track.PathNew("fair"), "fair");
  auto task = track.SyncExplicitFiles(client, {"fair"}, {});
  ASSERT_TRUE(frames.Until([&] { return task.IsDone(); }));
  EXPECT_EQ(Read("fair"), "fair");
  EXPECT_EQ(served, 0);
}

TEST_F(ExtFilesTest, ServesWhatWasDownloadedBeforeAnUpdateOfTheGame) {
  Start();
  Offer("1.0.5", {{"fair", "fair"}});
  auto task = ExtFiles::OnDemand().SyncExplicitFiles(client, {"fair"}, {});
  ASSERT_TRUE(frames.Until([&] { return task.IsDone(); }));
  // Plays the update: the packed manifest is now newer than the downloaded 1.0.5 and names no
  // files at all.
  Pack("on_demand_files", Manifest("1.1.0", {}), {});
  Start();
  EXPECT_EQ(Read("fair"), "fair") << "the servers may be silent, and what needs it may open";
}

// Features ask all the time, and a bundle is large.
TEST_F(ExtFilesTest, ReadsAnOutdatedFileOnce) {
  Start();
  ExtFiles& track = ExtFiles::OnDemand();
  WriteFile(track.PathOverride("fair"), "of last year");
  Offer("1.0.5", {{"fair", "of this year"}});
  auto refresh = track.RetrieveManifest(client);
  ASSERT_TRUE(frames.Until([&] { return refresh.IsDone(); }));
  // A log line appears when the file is read and found wrong, so the lines count the readings.
  // Three checks must all say no, two of them from memory.
  int readings = 0;
  const auto counting =
      ListenToLog([&](const LogEvent& event) { readings += event.text.find("File CRC32 error") != std::string::npos; });
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(track.CheckRemoteFilesInSync({"fair"}));
  EXPECT_EQ(readings, 1);
}

TEST_F(ExtFilesTest, RefusesDamagedFilesAndManifestsThatLeaveTheirFolder) {
  Start();
  Offer("1.0.5", {{"a", "new a"}});
  // Changed after Offer, so the manifest keeps the CRC of "new a". Both texts have five bytes: the
  // size can't give the damage away, the CRC must.
  content["a"] = "evil!";
  EXPECT_NE(Sync().error.find("CRC32 doesn't match"), std::string::npos);
  EXPECT_EQ(Read("a"), "old a");
  // Climbing from the start, absolute, climbing from the middle, the manifest's own name, a
  // backslash and an empty path. Each is offered alone, so that one refusal can't hide another.
  for (const char* path : {"../outside", "/etc/x", "a/../../x", "manifest.json", "a\\b", ""}) {
    Offer("1.0.6", {{path, "x"}});
    EXPECT_NE(Sync().error.find("leaves its folder"), std::string::npos) << path;
  }
  EXPECT_EQ(Read("../../../../etc/passwd"), "none");
}

TEST_F(ExtFilesTest, OutlivesManifestsThatLie) {
  Lies lies(7);
  lies.one_in = 1;
  for (int round = 0; round < 15; ++round) {
    SCOPED_TRACE(round);
    Start();
    Offer("1.0.5", {{"a", "new a"}, {"c", "c"}, {"d", "d"}});
    RPC_RSP_GET_LATEST_EXTFILES answer;
    answer.manifest = remote;
    lies.MakeUp(answer);
    remote = answer.manifest;
    auto named = ExtFiles::OnDemand().SyncExplicitFiles(client, {"a", "c"}, {});
    EXPECT_TRUE(frames.Until([&] { return named.IsDone(); }));
    // The result is not checked, since a made-up manifest may succeed or fail. What counts is
    // below: a stays readable, nothing is written beside the two folders, and the next honest
    // manifest works.
    Sync();
    Start();
    EXPECT_NE(Read("a"), "none");
    for (const auto& entry : fs::directory_iterator(folder.path))
      EXPECT_TRUE(entry.path().filename() == "packed" || entry.path().filename() == "data") << entry.path();
    Offer("1.0.6", {{"a", "newest a"}, {"c", "c"}});
    EXPECT_EQ(Sync().error, "");
    EXPECT_EQ(Read("a") + Read("b") + Read("c"), "newest aold bc");
  }
}

TEST_F(ExtFilesTest, TakesNoMoreThanTheManifestNames) {
  using enum EnumFileDownloadMethod;
  for (const EnumFileDownloadMethod method : {HttpLibrary, EngineWebRequest}) {
    for (const bool has_ranges : {true, false}) {
      FileDownload::download_method = method;
      knows_ranges = has_ranges;
      Start();
      Offer("1.0.5", {{"a", "new a"}});
      // The manifest promises five bytes and the server sends three million. The sum of the file
      // sizes below proves that the download stopped early instead of being thrown away at the
      // end.
      content["a"] = std::string(3'000'000, 'x');
      EXPECT_NE(Sync().error, "");
      std::uintmax_t written = 0;
      for (const auto& entry : fs::recursive_directory_iterator(folder / "data"))
        if (entry.is_regular_file()) written += entry.file_size();
      EXPECT_LT(written, 1000u);
    }
  }
}

TEST_F(ExtFilesTest, MakesFilesOfPatchesAndTakesTheWholeOneWhenThatFails) {
  if (std::system("command -v bsdiff > /dev/null") != 0) GTEST_SKIP() << "the package bsdiff is not installed";
  std::string old_file, new_file;
  // 7919 and 10007 are primes, so the 5,000 numbers are all different and the text hardly repeats
  // itself.
  for (int i = 0; i < 5000; ++i) old_file += std::to_string(i * 7919 % 10007) + ",";
  new_file = "begin " + old_file.substr(0, 9000) + " changed " + old_file.substr(9500);
  WriteFile(folder / "old", old_file);
  WriteFile(folder / "new", new_file);
  const std::string at = folder.path.string() + "/";
  ASSERT_EQ(std::system(("bsdiff " + at + "old " + at + "new " + at + "patch").c_str()), 0);
  const std::string patch = *ReadFile(folder / "patch");
  Pack("ext_files", Manifest("1.0.0", {{"a", old_file}}), {{"a", old_file}});

  for (const std::string& served_patch : {patch, patch.substr(0, patch.size() / 2)}) {
    Start();
    Offer(served_patch == patch ? "1.0.5" : "1.0.6", {{"a", new_file}});
    content["a.patch"] = served_patch;
    ConfExtFilesManifestDiff& diff = remote.items[0].diffs.emplace_back();
    diff.version = "1.0.0";
    diff.path = "a.patch";
    // The CRC and size are those of the served bytes, even for the halved patch. It therefore
    // passes as a download and fails when applied, which costs a second request for the whole
    // file.
    diff.crc = Hash::CRC32(served_patch);
    diff.size = std::uint32_t(served_patch.size());
    served = 0;
    EXPECT_EQ(Sync().error, "");
    EXPECT_EQ(served, served_patch == patch ? 1 : 2);
    EXPECT_EQ(Read("a"), new_file);
  }
  // No damaged byte makes ApplyBsdiff crash.
  for (std::size_t i = 0; i < patch.size(); i += 7) {
    std::string damaged = patch, result;
    damaged[i] = char(damaged[i] ^ 0x55);
    ApplyBsdiff(old_file, damaged, result, 1 << 20);
  }
}

TEST(XDiff, CopiesFromThePatchAndTheOldFile) {
  // The header is eight bytes, little-endian: the sum 0x06270214, then 5. The usual Adler-32
  // starts from 1 and would give 0x062C0215. The explicit string lengths here keep the zero bytes.
  const auto apply = [](const std::string& operations, std::string* result) {
    MemoryStream source("hello"), out;
    // Adler-32 of "hello" from 0, and its length.
    MemoryStream patch(std::string("\x14\x02\x27\x06\x05\0\0\0", 8) + operations);
    const auto code = XDiff::Bpatch(source, patch, out, 8);
    if (result) *result = out.Take();
    return code;
  };
  std::string result;
  // Operation 1 has a length byte and its own bytes, here "Oh". Operation 2 has a 32-bit offset
  // and length: 3 bytes from offset 1 of "hello" are "ell".
  EXPECT_EQ(apply(std::string("\x01\x02Oh\x02\x01\0\0\0\x03\0\0\0", 13), &result), XDiff::SUCCESS);
  EXPECT_EQ(result, "Ohell");
  EXPECT_EQ(apply("\x07", nullptr), XDiff::UNKNOWN_OPERATION);
  // Nine bytes pass the limit of 8. The last case also announces nine but holds four, and is
  // TRUNCATED.
  EXPECT_EQ(apply("\x01\x09too large", nullptr), XDiff::TOO_LARGE);
  // Offset 3 and length 3 end at 6, beyond the five bytes of the old file.
  EXPECT_EQ(apply(std::string("\x02\x03\0\0\0\x03\0\0\0", 9), nullptr), XDiff::TRUNCATED);
  EXPECT_EQ(apply("\x01\x09oops", nullptr), XDiff::TRUNCATED);
}

}  // namespace
}  // namespace game
