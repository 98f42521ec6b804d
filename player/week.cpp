/*
 * Plays the game day after day on a test phone and tells of whatever goes wrong. LiveDay holds the
 * sittings of a day, in which Sit looks through the menus and plays runs, while Frame follows each
 * frame of the driver to keep the time, count money and collect faults. The app may end at any
 * moment, so Close drops what belongs to a running game and Started builds it again for the next.
 * Across such a change gone_ carries the clock on, and frame_ times the mishaps.
 */
#include "player/week.h"

#include <algorithm>

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/log.h"
#include "maps/room_map.h"
#include "media/language_manager.h"
#include "player/random_player.h"
#include "save/login.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "server/http_send_client.h"
#include "tables/config.h"
#include "ui/window_ui.h"

using engine::Clock, engine::Device;

namespace {

constexpr int64_t kSecond = 10'000'000;              // ticks
constexpr int64_t k1970 = 62'135'596'800 * kSecond;  // since the year 1
constexpr int kMinute = 3600;                        // frames

bool Open(WindowID id) { return WindowUI::IsWindowOpened(id); }
bool Sends() { return GameNode::m_Net.Existing() && GameNode::m_Net->Get<Vyx::Net::HTTPSendClient>(); }

}  // namespace

// The start of phone_ can call Started before the body below has set the reader's callbacks and
// the listener. Seeds are spread out first: 0, 1 and 2 become 1, 7920 and 15839.
Life::Life(const std::string& content, const std::string& folder, unsigned seed, Account account)
    : folder_(folder),
      account_(std::move(account)),
      chance_(seed * 7919 + 1),
      phone_(content, folder, Game::Opening::Shown, [this](Driver& play) { Started(play); }) {
  reader_.onBad = [this](const std::string& what, const engine::Object& where) { Tell("text: " + what, &where); };
  // Keeps the last six lines, each cut to 160 characters, for Tell to pass on beside something
  // odd.
  listener_ = engine::AddLogListener([this](std::string_view text, std::string_view, engine::LogKind, bool) {
    constexpr size_t kKept = 6;
    said_.emplace_back(text.substr(0, 160));
    if (said_.size() > kKept) said_.pop_front();
  });
  reader_.onNew = [this](const std::string& place) { today_.found += " " + place; };
}

// The listener writes to said_ through this object, so it has to go before the fields do.
Life::~Life() { engine::RemoveLogListener(listener_); }

void Life::Started(Driver& play) {
  Clock& clock = Clock::Get();
  // now_ is what the last frame read, gone_ included, while the clock here is not wrapped yet. If
  // the old one stood at 1000 and the new one stands at 200, gone_ becomes 800 and time goes on
  // from 1000. On the first start now_ is 0 and nothing is shifted.
  if (now_) gone_ = now_ - clock.UtcTicks();
  clock.utcTicks = [this, usual = clock.utcTicks] { return usual() + gone_; };
  // It runs on in a pocket, too: the server's time is counted by it.
  clock.realTime = [this, usual = clock.realTime, before = gone_] {
    // Only what was skipped since this start counts: 600 s away add 6'000'000'000 ticks to gone_
    // and 600.0 here. The shift that joined the new clock to the old one is already in before.
    return usual() + double(gone_ - before) / double(kSecond);
  };
  TellTime();  // before the game asks for it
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
  // Makes Count take the first purse it sees as its base, so what changes between two starts is
  // neither earned nor spent.
  gold_ = -1;
}

void Life::Tell(std::string what, const engine::Object* where) {
  Did("ODD " + what);
  if (onDeed) {
    for (const std::string& line : said_) onDeed("  log: " + line);
  }
  if (onOdd) onOdd({day, std::move(what), *phone_.play, where});
}

void Life::TellTime() {
  // Turns ticks since the year 1 into seconds since 1970. An account with a user must bring its
  // time function, as calling an empty one throws.
  if (!account_.user.empty()) account_.time((Clock::Get().UtcTicks() - k1970) / kSecond);
}

// now_ is read before Befall can move the clock, so time skipped there shows in it only a frame
// later. With still_ set, reports, money and monsters are followed as usual, but the reader and
// the mishaps rest.
void Life::Frame() {
  ++frame_;
  now_ = Clock::Get().UtcTicks();
  if (!account_.user.empty()) {
    TellTime();
    if (Sends()) usleep(500);  // the network lives in real time
  }
  for (auto& report : reports_->Take()) {
    if (report.title.starts_with("HTTPSendClient")) continue;  // it tells what the server has said
    Tell("reported: " + report.title + ": " + report.message);
  }
  if (frame_ % 30 == 0) {
    for (const std::string& fault : phone_.play->TakeFaults()) Tell("engine: " + fault);
  }
  if (onFrame) onFrame(*phone_.play);
  Count();
  if (frame_ % 10 == 0) Watch();
  if (still_) return;
  reader_.Frame();
  if (away_ && frame_ >= away_) Befall();
}

// Whom it meets for the first time; and who stands outside of the room, which keeps the door shut for ever.
void Life::Watch() {
  constexpr float kAway = 1.5f;
  if (!GameLogic::Self() || !GameLogic::Release() || GameLogic::Map().Width() == 0) return;
  const RoomMap& map = GameLogic::Map();
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (!one || one->GetIsDead()) continue;
    // met_ lasts for the whole life, so a kind counts on the day of its first meeting only,
    // however many of it come.
    if (met_.insert(one->ClassID).second) ++(one->Type() == EntityType::Boss ? today_.bosses : today_.monsters);
    if (one->position().y > 0.1f || !one->GetColliderEnable()) continue;
    const engine::Vec3 off = one->position() - map.GetWorldPosition(map.GetRoomXY(one->position()));
    // The distance is tested first, so outside_ takes in only those who are out, and each of them
    // is told of once.
    if (std::hypot(off.x, off.z) < kAway || !outside_.insert(one->GetObject().Id()).second) continue;
    Tell("run: " + std::to_string(one->ClassID) + " has left the room");
  }
}

// Sees only the difference between two frames: 100 to 130 adds 30 to earned, 130 to 90 adds 40 to
// spent, and a gain and a loss within one frame cancel out.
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
  // The next time comes after 2 to 21 minutes of play.
  away_ = frame_ + kMinute * (2 + Chance(20));
  PutAway(kAway[Chance(4)]);
}
// The clock jumps between the pause and the waking, and no frame is played meanwhile, so now_
// knows of it only after the next Frame.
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
    // Called for each room, so that last holds how the run's final room ended.
    last = room.end;
    if (room.end.starts_with("cannot") || room.end.starts_with("never"))
      Tell("run: " + room.map + " " + room.end.substr(0, 24));
  });
  today_.won += last == "won";
  Did("run in mode " + std::to_string(int(BattleModuleData::Get().GetMode())) + " ended: " + last);
  return good;
}

// A start can lead straight into a run, which is played to its end first. False means that neither
// hero nor menu came within three minutes, or that PlayRun failed.
bool Life::Arrive() {
  Driver& play = *phone_.play;
  if (!play.Until(3 * kMinute, [] { return GameLogic::Self() || Open(WindowID_Main); }))
    return Tell("never saw the menu"), false;
  if (GameLogic::Self() && !PlayRun()) return false;
  return true;
}

// Has to come before phone_ starts another game, for which Started makes new players. What the
// menu bought is saved before it goes, and a kill planned for the old game must not hit the next.
void Life::Close() {
  if (menu_) today_.bought += menu_->bought;
  menu_.reset(), hero_.reset(), reports_.reset();
  kill_ = 0;
}

// Everything that was owned must be there again. In a run it may have won something meanwhile.
void Life::StartAnew(bool killed) {
  const bool inRun = WindowUI::Gaming();
  const auto before = MenuPlayer::Purse::Now();
  Did(killed ? "killed" : "closed");
  Close();
  killed ? phone_.Kill() : phone_.Restart();
  phone_.play->Frames(5);
  const auto now = MenuPlayer::Purse::Now();
  const std::string how =
      std::string(killed ? " when it was killed" : " when it was closed") + (inRun ? " in a run" : "");
  if (now.gold < before.gold) Tell("gold was lost" + how);
  if (now.diamonds < before.diamonds) Tell("diamonds were lost" + how);
  if (!inRun && now.things != before.things) Tell("things were lost" + how);
}

void Life::SignIn() {
  LocalSave::SetUserID(LocalSave::LoginType::eGP, account_.user, account_.user);
  LocalSave::DoLogin(LocalSave::GameServer::Mode::eUDP, {});
  TellServer();
  if (!LocalSave::GetServerUserID()) Tell("the server does not answer");
}
void Life::TellServer() {
  // Goes on after 3600 frames at the latest. Frame sleeps half a millisecond in each while
  // something is being sent, so the server has at least 1.8 s.
  phone_.play->Until(kMinute, [] { return !Sends(); });
  account_.reached(LocalSave::mStage().MaxLevel, LocalSave::GetLevel());
}

// What was won is known there. The first phone has it all when it is taken up again.
void Life::UseOtherPhone() {
  Did("takes the other phone");
  TellServer();
  const auto mine = MenuPlayer::Purse::Now();
  const int rooms = LocalSave::mStage().MaxLevel, level = LocalSave::GetLevel();
  Close();
  phone_.Change(account_.otherPhone);
  if (!Arrive() || !menu_->GoHome()) return;
  SignIn();
  menu_->GoHome();
  // All was sent before the phones were changed, so rooms and level may be higher here but not
  // lower.
  if (LocalSave::mStage().MaxLevel < rooms || LocalSave::GetLevel() < level)
    Tell("the other phone does not know how far one has come");
  if (MenuPlayer::Purse::Now().gold == 0) Tell("the other phone knows of no gold");
  menu_->runs = 1;
  menu_->LookAround();
  menu_->Play();
  menu_->GoHome();
  TellServer();
  Close();
  phone_.Change(folder_);
  phone_.play->Frames(5);
  if (!Arrive()) return;
  TellServer();
  const auto now = MenuPlayer::Purse::Now();
  if (now.gold < mine.gold || now.diamonds < mine.diamonds || now.things != mine.things)
    Tell("another phone has changed what was owned here");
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
  // Keeps Befall and the reader away while child has the phone; the block ends child before they
  // come back.
  still_ = true;
  {
    RandomPlayer child(*phone_.play, unsigned(chance_()));
    child.keysComeBack = false;
    if (child.Press(kMinute / 2)) child.Leave();  // its fingers, too
    for (const std::string& fault : child.TakeFaults()) {
      if (fault.find("HTTPSendClient") == fault.npos) Tell("at random: " + fault.substr(fault.find(": ") + 2));
    }
  }
  still_ = false;
}

void Life::Sit() {
  if (!Arrive()) return;
  if (!account_.user.empty() && LocalSave::GetUserID().empty() && menu_->GoHome()) SignIn();
  if (!calm) {
    // Put away first after 1 to 15 minutes; in one sitting of three the game is also killed, after
    // 1 to 20.
    away_ = frame_ + kMinute * (1 + Chance(15));
    if (Chance(3) == 0) kill_ = frame_ + kMinute * (1 + Chance(20));
    if (Chance(8) == 0) ChangeLanguage();
  }
  menu_->runs = std::min(runs, 2);  // beside those of the chapters
  // With runs at 4 there are up to five looks around but four calls of Play, as the last pass
  // leaves after looking. A restart uses up a pass, too.
  for (int run = 0; run <= runs; ++run) {
    bool home = menu_->LookAround();
    if (home && !menu_->stop() && !calm && Chance(12) == 0) PressAtRandom();  // which may end the app, too
    if (menu_->stop()) {
      StartAnew(!Device::Get().QuitAsked());
      if (!Arrive()) return;
      menu_->runs = 1;
      continue;
    }
    // Neither at home nor told to stop: the game is killed, and the sitting ends here.
    if (!home) return StartAnew(true);
    if (run == runs || LocalSave::GetKey() < GameConfig::GetModeLevelKey()) break;
    ++menu_->runs;
    menu_->Play();
  }
}

std::string Life::LiveDay() {
  today_ = {};
  const int64_t morning = Clock::Get().UtcTicks();
  const int began = frame_;
  memory_.day = day;
  for (int sitting = 0; sitting < sittings; ++sitting) {
    if ((sitting > 0 || day > 1) && (calm || Chance(2))) StartAnew(false);  // or the phone has kept it in memory
    Sit();
    // A mark left over from this sitting could otherwise strike on the other phone or in the next
    // sitting.
    away_ = kill_ = 0;
    if (day == 3 && sitting == 0 && !account_.user.empty()) UseOtherPhone();
    PutAway((3 + Chance(3)) * 3600);
    // Lets Frame read the hours just skipped into now_; a restart sets its clock by that and would
    // lose them.
    phone_.play->Frames(1);
  }
  // Takes what was bought since the last Close and leaves 0, so that the next Close does not add
  // it to another day.
  today_.bought += std::exchange(menu_->bought, 0);
  if (!today_.bought) Tell("nothing could be bought all day");
  const auto place = LocalSave::Stage::GetLayerBoxStageLayer(LocalSave::mStage().MaxLevel);
  std::string line = "day " + std::to_string(day) + ": " + std::to_string(today_.runs) + " runs, " +
                     std::to_string(today_.won) + " won, as far as " + std::to_string(place.stage) + "-" +
                     std::to_string(place.layer) + ", level " + std::to_string(LocalSave::GetLevel()) + ", gold +" +
                     std::to_string(today_.earned) + " -" + std::to_string(today_.spent) + ", diamonds +" +
                     std::to_string(today_.diamondsEarned) + " -" + std::to_string(today_.diamondsSpent) + ", " +
                     std::to_string(today_.bought) + " bought, " + std::to_string((frame_ - began) / kMinute) +
                     " min; new: " + std::to_string(today_.monsters) + " monsters, " + std::to_string(today_.bosses) +
                     " bosses" + today_.found;
  ++day;
  // The next one begins in the morning.
  gone_ += std::max<int64_t>(0, morning + 24 * 3600 * kSecond - now_);
  phone_.play->Frames(1);  // which the next start goes on from
  return line;
}
