// Every file here prints some figures, one a line: name, value, unit. main.cpp calls them all.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>

void EngineFigures();
void FightFigures();
void ItemFigures();
void MapFigures();
int MemoryFigures();  // answers how many budgets it has missed
void MindFigures();
void MotionFigures();
void SaveFigures();
void ServerFigures();
void StartFigures();
void TableFigures();
void TextFigures();
void WindowFigures();

// A line, with its budget if it has one (budgets.cpp).
void Print(const char* name, double value, const char* unit);
int MissedBudgets();  // until now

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
