// Times a piece of work against the library that one would use for it instead, in one run.
//
//   static Bench rows("read 10,000 rows", [](Bench& bench) {
//     bench.ours([&] { ... });
//     bench.against("msgpack-cxx", [&] { ... });
//   });
#pragma once

#include <functional>
#include <string>
#include <vector>

class Bench {
 public:
  Bench(std::string name, std::function<void(Bench&)> set_up);

  void ours(std::function<void()> work) { sides.insert(sides.begin(), {"", std::move(work), {}}); }
  void against(std::string name, std::function<void()> work) {
    sides.push_back({std::move(name), std::move(work), {}});
  }
  // What was measured beforehand, or is a limit.
  void ours(double seconds) { sides.insert(sides.begin(), {"", nullptr, {seconds}}); }
  void against(std::string name, double seconds) { sides.push_back({std::move(name), nullptr, {seconds}}); }

  // Runs every bench whose name holds the text.
  static void RunAll(const std::string& wanted);

 private:
  struct Side {
    std::string name;
    std::function<void()> work;
    std::vector<double> seconds;  // per run of the work, one value for each round
  };
  void run();

  std::string name;
  std::function<void(Bench&)> set_up;
  std::vector<Side> sides;
};

// Processor time that the program has spent, in seconds: other programs may keep the machine busy meanwhile.
double ProcessorSeconds();

// Keeps the compiler from leaving out work whose result nobody reads.
template <class T>
void keep(const T& value) {
  asm volatile("" : : "r"(&value) : "memory");
}
