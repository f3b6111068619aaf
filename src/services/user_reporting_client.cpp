/*
 * Gathers what a problem report carries and posts it as JSON. TakeScreenshot collects pictures
 * until CreateUserReport moves them all into one report, and SendUserReport prints a report and
 * hands it to Post. CreateUserReport calls done before it returns. Post does so when it has
 * nowhere to send, and otherwise answers from the callback it gives to http.
 */
#include "services/user_reporting_client.h"

#include <sys/utsname.h>

#include <algorithm>

#include "common/settings.h"
#include "core/coding/base64.h"
#include "engine/base/data.h"
#include "engine/device/files.h"
#include "engine/device/program.h"
#include "engine/online/http.h"

namespace game {
namespace {

constexpr int THUMBNAIL_WIDTH = 256, THUMBNAIL_HEIGHT = 144;

// Keeps the proportions and never enlarges, because the scale stops at 1. For 512x1152 within
// 256x144 the scale is min(1, 0.5, 0.125) = 0.125, which gives 64x144. A side that would round
// down to 0 becomes 1.
Picture Within(const Picture& picture, int width, int height) {
  const float scale = std::min({1.0f, float(width) / float(picture.width), float(height) / float(picture.height)});
  return scale == 1 ? picture
                    : picture.Resized(std::max(1, int(float(picture.width) * scale)),
                                      std::max(1, int(float(picture.height) * scale)));
}

// Gives the bytes by way of a temporary file, or an empty string if saving or reading fails. The
// file name is the same each time, so two calls must not overlap.
std::string Png(const Picture& picture) {
  const auto file = GameFolders().temporary / "problem_report.png";
  std::string bytes;
  if (picture.SavePng(file.string())) bytes = ReadFile(file).value_or("");
  std::error_code ignored;
  std::filesystem::remove(file, ignored);
  return bytes;
}

Data List(const UserReport::Pairs& pairs) {
  Data list = Data::List();
  for (const auto& [name, value] : pairs) list.Add(Data::Record({{"Name", name}, {"Value", value}}));
  return list;
}

std::string ToJson(const UserReport& report) {
  Data attachments = Data::List();
  for (const auto& file : report.attachments)
    attachments.Add(Data::Record({{"Name", file.name},
                                  {"FileName", file.file_name},
                                  {"ContentType", file.content_type},
                                  {"DataBase64", ToBase64(file.data)}}));
  return Data::Record({{"ProjectIdentifier", report.project_identifier},
                       {"Summary", report.summary},
                       {"Dimensions", List(report.dimensions)},
                       {"Fields", List(report.fields)},
                       {"DeviceMetadata", List(report.device_metadata)},
                       {"Attachments", std::move(attachments)},
                       {"Thumbnail", report.thumbnail}})
      .Print();
}

}  // namespace

UserReportingClient& UserReportingClient::Get() {
  static UserReportingClient client;
  return client;
}

void UserReportingClient::TakeScreenshot(int maximum_width, int maximum_height) {
  screenshots.push_back(Within(DrawPicture(), maximum_width, maximum_height));
  // The oldest picture goes first. With a maximum of 1 a new picture replaces the one before it.
  if (screenshots.size() > configuration.maximum_screenshot_count) screenshots.erase(screenshots.begin());
}

void UserReportingClient::CreateUserReport(const std::function<void(UserReport)>& done) {
  UserReport report;
  report.project_identifier = project_identifier;
  utsname system{};
  if (uname(&system) == 0)
    report.device_metadata = {{"Platform", system.sysname}, {"OS", system.release}, {"Processor", system.machine}};
  report.device_metadata.emplace_back("Version", Settings::VERSION());
  int number = 0;
  // The exchange empties the list, so the next report does not carry the same pictures again.
  for (const Picture& screenshot : std::exchange(screenshots, {})) {
    const std::string name = "Screenshot" + std::to_string(++number);
    report.attachments.push_back({name, name + ".png", "image/png", Png(screenshot)});
    // Each pass overwrites the thumbnail, so the latest screenshot provides it.
    report.thumbnail = ToBase64(Png(Within(screenshot, THUMBNAIL_WIDTH, THUMBNAIL_HEIGHT)));
  }
  done(std::move(report));
}

void UserReportingClient::SendUserReport(UserReport report, Progress progress, std::function<void(bool success)> done) {
  Post(address + "/api/userreporting", "application/json", ToJson(report), std::move(progress), std::move(done));
}

void UserReportingClient::Post(std::string url, std::string content_type, std::string body, Progress progress,
                               std::function<void(bool success)> done) {
  // Without a destination the answer is a failure given before Post returns, with no call of
  // progress. Callers must be ready for done to run inside their own call.
  if (!http || address.empty()) return done(false);
  progress(0, 0);
  HttpRequest request;
  request.method = "POST";
  request.url = std::move(url);
  request.headers = {{"Content-Type", std::move(content_type)}};
  request.body = std::move(body);
  http->Send(std::move(request), [progress = std::move(progress), done = std::move(done)](const HttpCall& call) {
    progress(1, 1);
    // A finished call is not enough: an answer with an error status counts as a failure too.
    done(call.state == HttpState::Finished && call.response.IsSuccess());
  });
}

}  // namespace game
