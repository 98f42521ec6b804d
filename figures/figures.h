// Every file here prints some figures, one a line: name, value, unit. main.cpp calls them all.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>

void EngineFigures();
void FightFigures();
void ItemFigures();
void MapFigures();
void MemoryFigures();
void MindFigures();
void MotionFigures();
void PictureFigures();
void SaveFigures();
void ServerFigures();
void StartFigures();
void TableFigures();
void TextFigures();
void WindowFigures();

inline void Print(const char* name, double value, const char* unit) { std::printf("%s %.4g %s\n", name, value, unit); }

// The quickest of several rounds in ms: machines are noisy, and only upwards.
template <class F>
double BestMs(int rounds, F&& work) {
  double best = 1e9;
  for (int i = 0; i < rounds; ++i) {
    auto start = std::chrono::steady_clock::now();
    work();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}
