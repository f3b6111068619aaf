#include "tools/bench/bench.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace {

constexpr int ROUNDS = 15;
constexpr double SECONDS_PER_ROUND = 0.02;

std::vector<Bench*>& all() {
  static std::vector<Bench*> benches;
  return benches;
}

double TimeOf(const std::function<void()>& work, int runs) {
  const double start = ProcessorSeconds();
  for (int i = 0; i < runs; ++i) work();
  return (ProcessorSeconds() - start) / runs;
}

std::string readable(double seconds) {
  char text[32];
  if (seconds < 1e-6)
    std::snprintf(text, sizeof text, "%.1f ns", seconds * 1e9);
  else if (seconds < 1e-3)
    std::snprintf(text, sizeof text, "%.1f us", seconds * 1e6);
  else
    std::snprintf(text, sizeof text, "%.1f ms", seconds * 1e3);
  return text;
}

}  // namespace

double ProcessorSeconds() {
  timespec spent{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &spent);
  return double(spent.tv_sec) + double(spent.tv_nsec) * 1e-9;
}

Bench::Bench(std::string name, std::function<void(Bench&)> set_up) : name(std::move(name)), set_up(std::move(set_up)) {
  all().push_back(this);
}

// The sides take turns, so that whatever else the machine does hits them alike; the best round counts.
void Bench::run() {
  set_up(*this);
  if (sides.empty()) return;  // it can't be measured here, and has said why
  for (int round = 0; round < ROUNDS; ++round)
    for (Side& side : sides) {
      if (!side.work) continue;
      const double once = side.seconds.empty() ? TimeOf(side.work, 1) : side.seconds.back();
      side.seconds.push_back(TimeOf(side.work, std::max(1, int(SECONDS_PER_ROUND / once))));
    }
  const auto best = [](const Side& side) { return *std::min_element(side.seconds.begin(), side.seconds.end()); };
  std::printf("%-44s %10s", name.c_str(), readable(best(sides[0])).c_str());
  for (std::size_t i = 1; i < sides.size(); ++i)
    std::printf("   %s %s, %.2f times as long", sides[i].name.c_str(), readable(best(sides[i])).c_str(),
                best(sides[i]) / best(sides[0]));
  std::printf("\n");
  std::fflush(stdout);
  sides.clear();
}

void Bench::RunAll(const std::string& wanted) {
  std::sort(all().begin(), all().end(), [](const Bench* a, const Bench* b) { return a->name < b->name; });
  for (Bench* bench : all())
    if (bench->name.find(wanted) != std::string::npos) bench->run();
}

int main(int argc, char** argv) {
  Bench::RunAll(argc > 1 ? argv[1] : "");
}
