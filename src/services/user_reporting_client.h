// UserReportingClient makes problem reports and sends them to the maker: what the player writes, what the device is, a
// picture of the screen and files. Without an address every report fails to leave.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/picture.h"

namespace engine {
class Http;
}

namespace game {

struct UserReport {
  struct Attachment {
    std::string name, file_name, content_type, data;
  };
  using Pairs = std::vector<std::pair<std::string, std::string>>;

  std::string project_identifier;
  std::string summary;
  Pairs dimensions, fields, device_metadata;
  std::vector<Attachment> attachments;
  std::string thumbnail;  // a PNG file as Base64; empty without a screenshot
};

class UserReportingClient {
 public:
  struct Configuration {
    std::size_t maximum_screenshot_count = 10;
  };
  using Progress = std::function<void(float upload, float download)>;

  static UserReportingClient& Get();

  void Configure(Configuration configuration) { this->configuration = configuration; }
  void TakeScreenshot(int maximum_width, int maximum_height);  // the next report takes it along
  void CreateUserReport(const std::function<void(UserReport)>& done);
  void SendUserReport(UserReport report, Progress progress, std::function<void(bool success)> done);
  void Post(std::string url, std::string content_type, std::string body, Progress progress,
            std::function<void(bool success)> done);

  // The root sets these; they belong to a deployment.
  Http* http = nullptr;
  std::string address;
  std::string project_identifier;

  bool is_self_reporting = false;
  bool sends_events_to_analytics = false;

 private:
  Configuration configuration;
  std::vector<Picture> screenshots;
};

}  // namespace game
