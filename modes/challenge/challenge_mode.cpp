/*
 * Turns the texts of an activity's row into a running challenge. Init keeps the goal's data and
 * applies the conditions to the shared rules; Start then sets up the goal, the bombs and the tip,
 * so Init has to come first. From there a clock of whole seconds drives the goals through their
 * hooks, and hits and dead monsters come in from the battle. A goal that decides the run does so
 * through OnSuccess or OnFailure. The factory at the end picks the goal by its number.
 */
#include "modes/challenge/challenge_mode.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/factory.h"
#include "core/game_time.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "modes/challenge/achieve_condition.h"
#include "modes/match/match_mode.h"
#include "modes/release_mode_manager.h"
#include "modes/run_prize.h"
#include "tables/activities.h"

using core::Reported;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr float kHideRange = 8;

// What each condition changes. Its argument is a text.
struct Condition {
  // Also part of the key for its description: 202 is shown with the text Challenge_Condition202.
  int number;
  void (*apply)(battle::ChallengeRules& rules, const std::string& argument);
};
// Changes no rule. It stands in the table so that Init accepts the number and lists it; Init
// itself notes that a hit ends the run.
constexpr int kNoHits = 201;
constexpr Condition kConditions[] = {
    {kNoHits, [](auto&, auto&) {}},
    {202, [](auto& rules, auto&) { rules.RecoverHP = false; }},
    {203, [](auto& rules, auto&) { rules.DropExp = false; }},
    {204,
     [](auto& rules, auto&) {
       rules.MonsterHide = true;
       rules.MonsterHideRange = kHideRange;
     }},
    {205, [](auto& rules, auto&) { rules.AttackEnable = false; }},
    {206,
     [](auto& rules, auto& argument) {
       rules.BombRunEnable = true;
       // An argument that cannot be read is reported, and the condition still holds, with 0.3
       // seconds.
       auto seconds = engine::ParseNumber<float>(argument);
       if (!seconds) Reported("ChallengeCondition206", "[{0}] is not a int value.", argument);
       rules.BombRunTime = seconds.value_or(0.3f);
     }},
};

std::vector<std::string> Split(const std::string& text, char at) {
  // Starts with one part, so the result is never empty and parts[0] can be read without a check.
  // "206:0.5" gives "206" and "0.5", "203" gives itself alone.
  std::vector<std::string> parts(1);
  for (char c : text) c == at ? void(parts.emplace_back()) : void(parts.back() += c);
  return parts;
}

}  // namespace

// --- any challenge ---

void ChallengeModeBase::Init(const TableTool::Stage_Level_activity& row) {
  for (size_t i = 0; i < row.Args.size(); ++i) {
    auto parts = Split(row.Args[i], ':');
    if (i == 0) {
      // The goal's own number is not looked at here, only what follows the colon: "101:300" leaves
      // "300" for Number to read. Without exactly one colon mData_ stays as it was.
      if (parts.size() == 2) mData_ = parts[1];
      continue;
    }
    auto number = engine::ParseNumber<int>(parts[0]);
    // A text that does not begin with a number is passed over without a report; a number that is
    // not in the table gets one.
    if (!number) continue;
    auto condition = std::find_if(std::begin(kConditions), std::end(kConditions),
                                  [&](const Condition& one) { return one.number == *number; });
    if (condition == std::end(kConditions)) {
      Reported("ChallengeModeBase", "there is no condition {0}", *number);
      continue;
    }
    condition->apply(rules, parts.size() > 1 ? parts[1] : std::string());
    if (*number == kNoHits) failsAtHit_ = true;
    conditions_.push_back(*number);
  }
  // Comes last, so that a goal finds the rules and conditions complete.
  OnInit();
}

void ChallengeModeBase::Start() {
  // The goal looks up its texts on the display here, so SetUIParent has to be called before Start;
  // otherwise FindText finds nothing.
  OnStart();
  if (rules.BombRunEnable) bombs_ = engine::MakeOwn<BombRun>(rules.BombRunTime);
  const BattleModuleData& run = BattleModuleData::Get();
  // Outside a main challenge the id is 0. If the condition is not known, the goal's own sentence
  // is shown instead.
  const AchieveCondition asked(run.Challenge_ismainchallenge() ? run.ActiveID() : 0);
  TipsManager::Show(asked.Known() ? asked.GetConditionString() : GetSuccessString(), GetRule());
  EntityBase* hero = GameLogic::Self();
  if (failsAtHit_ && hero)
    undo_.Subscribe(*hero, hero->OnHitted, {this, [this](EntityBase*, int64_t) { OnFailure(); }});
}

std::vector<std::string> ChallengeModeBase::GetConditions() const {
  std::vector<std::string> texts;
  for (int number : conditions_) {
    texts.push_back(LanguageManager::Get().GetLanguageByTID(FormatString("Challenge_Condition{0}", number)));
  }
  return texts;
}

std::string ChallengeModeBase::GetRule() const {
  std::string rule;
  for (const std::string& one : GetConditions()) rule += (rule.empty() ? "" : " · ") + one;
  return rule;
}

// The sentence itself is the key of the translation; the numbers go along as texts for its {0} and
// {1}.
std::string ChallengeModeBase::Say(const char* goal, const std::vector<int>& numbers) {
  std::vector<std::string> texts;
  for (int number : numbers) texts.push_back(engine::ToText(number));
  return LanguageManager::Get().GetLanguageByTID(goal, texts);
}

void ChallengeModeBase::OnSuccess() {
  // Set before EndRun, so that the result already stands when the run ends.
  BattleModuleData::Get().SetWin(true);
  EndRun();
}
void ChallengeModeBase::OnFailure() {
  BattleModuleData::Get().SetWin(false);
  EndRun();
}

// Reads one of the numbers between commas: with "60,20" in mData_, index 1 gives 20. One that is
// absent or unreadable is reported and counts as 0, so callers need to cope with 0.
int ChallengeModeBase::Number(size_t index) const {
  auto parts = Split(mData_, ',');
  auto number = index < parts.size() ? engine::ParseNumber<int>(parts[index]) : std::nullopt;
  if (!number) Reported("ChallengeModeBase", "[{0}] is not a int value.", mData_);
  return number.value_or(0);
}

engine::Text* ChallengeModeBase::FindText(const char* path) const {
  engine::Object* object = mParent_ ? mParent_->Find(path) : nullptr;
  engine::Text* text = object ? object->Get<engine::Text>() : nullptr;
  // Finding a text also switches its object on. That way a display shows only the lines its goal
  // asks for.
  text ? object->SetActive(true) : void(Reported("ChallengeModeBase", "{0} is not found.", path));
  return text;
}

void ChallengeModeBase::StartClock(int seconds, bool alsoPaused) {
  alltime_ = currenttime_ = seconds;
  // Ticks once a second for as long as it loops; it does not stop by itself at zero, which is why
  // Tick checks timeUp_.
  auto& clock = engine::Sequence::Make(this).Wait(1).Call({this, &ChallengeModeBase::Tick}).Loop();
  undo_.Kill(alsoPaused ? clock.Unscaled() : clock);
  // Shows the full time at once instead of after the first second. Goals therefore have to find
  // their text before they call StartClock.
  ShowTime();
}
void ChallengeModeBase::Tick() {
  if (timeUp_ || ClockRests()) return;
  currenttime_ = std::max(currenttime_ - 1, 0);
  ShowTime();
  // The last second goes to OnTimeUp alone. With 3 seconds OnSecond is called at 2 and at 1, and
  // OnTimeUp at 0.
  if (currenttime_ > 0) return OnSecond();
  timeUp_ = true;
  OnTimeUp();
}

// --- their goals ---

namespace {

// Nothing is shown but the time that is left.
class TimedMode : public ChallengeModeBase {
 protected:
  void OnStart() override {
    text_ = FindText("Text_Value");
    StartClock(Number(0));
  }
  void ShowTime() override {
    if (text_) text_->SetText(TimeText());
  }
  virtual std::string TimeText() const { return engine::ToText(currenttime_); }

 private:
  engine::Ref<engine::Text> text_;
};

// Through all rooms before the time is up.
class ChallengeMode101 : public TimedMode {
 public:
  // Whole minutes: 300 seconds are announced as 5, and 90 would be announced as 1.
  std::string GetSuccessString() const override { return Say("{0}分钟内通关", {Number(0) / 60}); }

 protected:
  std::string TimeText() const override { return Vyx::Util::Utils::GetSecond2String(currenttime_); }
  void OnTimeUp() override { OnFailure(); }
};

// Alive until then.
class ChallengeMode102 : public TimedMode {
 public:
  std::string GetSuccessString() const override { return Say("生存{0}秒", {Number(0)}); }

 protected:
  // Nobody wins by waiting in the entrance, where nothing happens.
  bool ClockRests() const override {
    RoomGenerateBase* rooms = GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
    // Both must hold: once the door of room 0 closes, or in a later room, the clock runs. Without
    // a room generator it runs too.
    return rooms && rooms->GetCurrentRoomID() == 0 && rooms->IsDoorOpen();
  }
  // Whoever lies there has not lived to see it.
  void OnTimeUp() override {
    EntityBase* hero = GameLogic::Self();
    hero && hero->GetIsDead() ? OnFailure() : OnSuccess();
  }
};

// The same under bombs: every four seconds, and more each time.
class ChallengeMode105 : public ChallengeMode102 {
 protected:
  void OnSecond() override {
    constexpr int kEach = 4;
    // Tick has already taken the second off. Of 90 seconds, the first volley falls at 86 left with
    // 4/90, about 0.04, and the last at 2 left with 88/90, about 0.98. The total cannot be 0 here,
    // since OnSecond is only called while time is left.
    int gone = alltime_ - currenttime_;
    if (gone % kEach == 0) BombRain::Throw(float(gone) / float(alltime_));
  }
};

// So many monsters until then.
class ChallengeMode103 : public ChallengeModeBase {
 public:
  std::string GetSuccessString() const override { return Say("{0}秒内击杀{1}只怪物", {Number(0), Wanted()}); }
  void MonsterDead() override {
    ++killed_;
    ShowCount();
    // Equal, not at least: monsters that die after the wanted one must not set off the success
    // again.
    if (killed_ != Wanted()) return;
    constexpr float kSeen = 0.5f;
    engine::Sequence::Make(this).Wait(kSeen).Call({this, &ChallengeModeBase::OnSuccess});
  }

 protected:
  void OnStart() override {
    time_ = FindText("Condition1/Text_Value");
    count_ = FindText("Condition2/Text_Value");
    StartClock(Number(0));
    ShowCount();
  }
  void ShowTime() override {
    if (time_) time_->SetText(engine::ToText(currenttime_));
  }
  // The last one may fall as the time runs out: it has been counted.
  void OnTimeUp() override { killed_ < Wanted() ? OnFailure() : OnSuccess(); }

 private:
  // At least one, or a missing number would make the goal 0, and the time running out would count
  // as a win without a kill.
  int Wanted() const { return std::max(Number(1), 1); }
  void ShowCount() {
    // Stops at the wanted number, so that later kills do not show 21/20.
    if (count_ && killed_ <= Wanted()) count_->SetText(FormatString("{0}/{1}", killed_, Wanted()));
  }
  engine::Ref<engine::Text> time_, count_;
  int killed_ = 0;
};

// Through all rooms.
class ChallengeMode104 : public ChallengeModeBase {
 public:
  std::string GetSuccessString() const override { return Say("通关"); }
};

}  // namespace

engine::Own<battle::Challenge> ChallengeModes::Make(int mode) const {
  static const core::Factory<battle::Challenge> kModes{
      {"ChallengeMode101", core::New<ChallengeMode101>}, {"ChallengeMode102", core::New<ChallengeMode102>},
      {"ChallengeMode103", core::New<ChallengeMode103>}, {"ChallengeMode104", core::New<ChallengeMode104>},
      {"ChallengeMode105", core::New<ChallengeMode105>}, {"ChallengeMode106", core::New<ChallengeMode106>}};
  // The number completes the name: 101 asks for ChallengeMode101. A new goal needs its entry in
  // this table.
  auto made = kModes.Make("ChallengeMode", mode);
  return made ? std::move(made) : Reported("ChallengeModes", "there is no challenge {0}", mode);
}
