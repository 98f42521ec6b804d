// The real game under test: see app/driver.h. What the engine layer reports fails the test, unless it was taken before.
#pragma once

#include <gtest/gtest.h>

#include "app/driver.h"
#include "tests/harness/golden.h"
#include "ui/window_ui.h"

inline bool Open(WindowID id) { return WindowUI::IsWindowOpened(id); }

class GameTest : public ::testing::Test {
 protected:
  explicit GameTest(Game::Opening opening = Game::Opening::Skipped)
      : play(engine::EngineOptions{PACKED_CONTENT, {}, false, 720, 1280}, opening) {}
  void TearDown() override {
    for (const std::string& fault : play.TakeFaults()) ADD_FAILURE() << fault;
  }
  Driver play;
};
