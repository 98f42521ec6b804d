#include "player/week.h"

#include <algorithm>

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/log.h"
#include "media/language_manager.h"
#include "player/random_player.h"
#include "save/purse.h"
#include "save/stage.h"
#include "tables/config.h"
#include "ui/window_ui.h"

using engine::Clock, engine::Device;

namespace {

constexpr int64_t kSecond = 10'000'000;  // ticks
constexpr int kMinute = 3600;            // frames

bool Open(WindowID id) { return WindowUI::IsWindowOpened(id); }

}  // namespace

Life::Life(const std::string& content, const std::string& folder, unsigned seed)
    : chance_(seed * 7919 + 1), phone_(content, folder, Game::Opening::Shown, [this](Driver& play) { Started(play); }) {
  reader_.onBad = [this](const std::string& what, const engine::Object& where) { Tell("text: " + what, &where); };
  listener_ = engine::AddLogListener([this](std::string_view text, std::string_view, engine::LogKind, bool) {
    constexpr size_t kKept = 6;
    said_.emplace_back(text.substr(0, 160));
    if (said_.size() > kKept) said_.pop_front();
  });
  reader_.onNew = [this](const std::string& place) { today_.found += " " + place; };
}

Life::~Life() { engine::RemoveLogListener(listener_); }

void Life::Started(Driver& play) {
  Clock& clock = Clock::Get();
  if (now_) gone_ = now_ - clock.UtcTicks();
  clock.utcTicks = [this, usual = clock.utcTicks] { return usual() + gone_; };
  reports_.emplace();
  const bool clumsy = chance_() % 3 == 0;
  hero_ = std::make_unique<TestPlayer>(play, clumsy ? TestPlayer::Clumsy : TestPlayer::Good, unsigned(chance_()));
  menu_ = std::make_unique<MenuPlayer>(play, memory_, unsigned(chance_()));
  auto wanted = [this] { return (kill_ && frame_ >= kill_) || Device::Get().QuitAsked(); };
  menu_->stop = wanted;
  hero_->stop = [wanted] { return wanted() || Open(WindowID_Main); };  // it has left the run
  menu_->onRun = [this] { return PlayRun(); };
  menu_->odd = [this](std::string what, const engine::Object* where) { Tell(std::move(what), where); };
  menu_->onPress = [this](const Eyes::Button& one) { Did("press " + one.name + " \"" + one.text + "\""); };
  play.onFrame = [this] { Frame(); };
  gold_ = -1;
}

void Life::Tell(std::string what, const engine::Object* where) {
  Did("ODD " + what);
  if (onDeed) {
    for (const std::string& line : said_) onDeed("  log: " + line);
  }
  if (onOdd) onOdd({day, std::move(what), *phone_.play, where});
}

void Life::Frame() {
  ++frame_;
  now_ = Clock::Get().UtcTicks();
  for (auto& report : reports_->Take()) Tell("reported: " + report.title + ": " + report.message);
  if (frame_ % 30 == 0) {
    for (const std::string& fault : phone_.play->TakeFaults()) Tell("engine: " + fault);
  }
  Count();
  if (still_) return;
  reader_.Frame();
  if (away_ && frame_ >= away_) Befall();
}

void Life::Count() {
  const int64_t gold = LocalSave::GetGold(), diamonds = LocalSave::GetDiamond();
  if (gold_ >= 0) {
    (gold > gold_ ? today_.earned : today_.spent) += std::abs(gold - gold_);
    (diamonds > diamonds_ ? today_.diamondsEarned : today_.diamondsSpent) += std::abs(diamonds - diamonds_);
  }
  gold_ = gold, diamonds_ = diamonds;
}

// The phone is put away in the middle of whatever it shows.
void Life::Befall() {
  constexpr int64_t kAway[] = {2, 30, 600, 4 * 3600};
  away_ = frame_ + kMinute * (2 + Chance(20));
  PutAway(kAway[Chance(4)]);
}
void Life::PutAway(int64_t seconds) {
  Did("away for " + std::to_string(seconds) + " s");
  Device::Get().SetPaused(true);
  gone_ += seconds * kSecond;
  Device::Get().SetPaused(false);
}

bool Life::PlayRun() {
  ++today_.runs;
  std::string last;
  bool good = hero_->PlayOn([&](const TestPlayer::Room& room) {
    last = room.end;
    if (room.end.starts_with("cannot") || room.end.starts_with("never"))
      Tell("run: " + room.map + " " + room.end.substr(0, 24));
  });
  today_.won += last == "won";
  Did("run in mode " + std::to_string(int(BattleModuleData::Get().GetMode())) + " ended: " + last);
  return good;
}

bool Life::Arrive() {
  Driver& play = *phone_.play;
  if (!play.Until(3 * kMinute, [] { return GameLogic::Self() || Open(WindowID_Main); }))
    return Tell("never saw the menu"), false;
  if (GameLogic::Self() && !PlayRun()) return false;
  return true;
}

// Everything that was owned must be there again. In a run it may have won something meanwhile.
void Life::StartAnew(bool killed) {
  const bool inRun = WindowUI::Gaming();
  const auto before = MenuPlayer::Purse::Now();
  Did(killed ? "killed" : "closed");
  menu_.reset(), hero_.reset(), reports_.reset();
  kill_ = 0;
  killed ? phone_.Kill() : phone_.Restart();
  phone_.play->Frames(5);
  const auto now = MenuPlayer::Purse::Now();
  const std::string how =
      std::string(killed ? " when it was killed" : " when it was closed") + (inRun ? " in a run" : "");
  if (now.gold < before.gold) Tell("gold was lost" + how);
  if (now.diamonds < before.diamonds) Tell("diamonds were lost" + how);
  if (!inRun && now.things != before.things) Tell("things were lost" + how);
}

void Life::ChangeLanguage() {
  Driver& play = *phone_.play;
  if (!menu_->GoHome() || !play.Tap("Button_Set")) return;
  play.Frames(60);
  if (!play.Tap("Button_Language")) return Tell("no way to another language");
  play.Frames(60);
  std::vector<Eyes::Button> rows = Eyes::Look();
  std::erase_if(rows, [](auto& one) { return !one.name.starts_with("LanguageUIPanel") || one.closes; });
  if (rows.empty()) return Tell("no language to choose");
  play.Tap(rows[size_t(Chance(int(rows.size())))].button->GetObject());
  play.Frames(60);
  Did("speaks " + LanguageManager::Get().GetLanguageString());
  menu_->GoHome();
}

void Life::PressAtRandom() {
  Did("presses at random");
  still_ = true;
  {
    RandomPlayer child(*phone_.play, unsigned(chance_()));
    child.keysComeBack = false;
    child.Press(kMinute / 2);
    for (const std::string& fault : child.TakeFaults()) Tell("at random: " + fault.substr(fault.find(": ") + 2));
  }
  still_ = false;
}

void Life::Sit() {
  if (!Arrive()) return;
  if (!calm) {
    away_ = frame_ + kMinute * (1 + Chance(15));
    if (Chance(3) == 0) kill_ = frame_ + kMinute * (1 + Chance(20));
    if (Chance(8) == 0) ChangeLanguage();
  }
  menu_->runs = std::min(runs, 2);  // beside those of the chapters
  for (int run = 0; run <= runs; ++run) {
    bool home = menu_->LookAround();
    if (menu_->stop()) {
      StartAnew(!Device::Get().QuitAsked());
      if (!Arrive()) return;
      menu_->runs = 1;
      continue;
    }
    if (!home) return StartAnew(true);
    if (!calm && Chance(12) == 0) PressAtRandom();
    if (run == runs || LocalSave::GetKey() < GameConfig::GetModeLevelKey()) break;
    ++menu_->runs;
    if (!menu_->Play() && !menu_->stop()) Tell("no way to play");
  }
}

std::string Life::LiveDay() {
  today_ = {};
  const int64_t morning = now_;
  memory_.day = day;
  int bought = 0;
  for (int sitting = 0; sitting < sittings; ++sitting) {
    if (sitting > 0 || day > 1) StartAnew(false);
    Sit();
    away_ = kill_ = 0;
    bought += menu_->bought;
    Device::Get().SetPaused(true);
    gone_ += (3 + Chance(3)) * 3600 * kSecond;
    Device::Get().SetPaused(false);
    phone_.play->Frames(1);
  }
  if (!bought) Tell("nothing could be bought all day");
  const auto place = LocalSave::Stage::GetLayerBoxStageLayer(LocalSave::mStage().MaxLevel);
  std::string line = "day " + std::to_string(day) + ": " + std::to_string(today_.runs) + " runs, " +
                     std::to_string(today_.won) + " won, as far as " + std::to_string(place.stage) + "-" +
                     std::to_string(place.layer) + ", level " + std::to_string(LocalSave::GetLevel()) + ", gold +" +
                     std::to_string(today_.earned) + " -" + std::to_string(today_.spent) + ", diamonds +" +
                     std::to_string(today_.diamondsEarned) + " -" + std::to_string(today_.diamondsSpent) + ", " +
                     std::to_string(bought) + " bought; new:" + (today_.found.empty() ? " nothing" : today_.found);
  ++day;
  // The next one begins in the morning.
  gone_ += std::max<int64_t>(0, morning + 24 * 3600 * kSecond - now_);
  return line;
}
