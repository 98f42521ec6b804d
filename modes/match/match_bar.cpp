/*
 * Shows the state of a match: names cut to their width, scores, the rope between them and short
 * messages about the other player. Either score setter stores its value and calls UpdateProgress,
 * which divides the rope and chooses the name for Pulse. ShowInfo lays out a message before it
 * lets it grow, and hides it after three seconds. ShowInfo and Pulse both end the sequence they
 * hold before they begin another.
 */
#include "modes/match/match_bar.h"

#include "core/game_time.h"
#include "core/notify_const.h"
#include "engine/numbers.h"
#include "engine/tween.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"

using namespace engine;
namespace Event = NotifyConst::MatchDefenceTime;

// --- names ---

std::string Shorten(std::string name, TextStyle style, float width) {
  // Text with best fit can shrink this far before letters have to go, so the smallest size is what
  // counts.
  if (style.bestFitMin > 0) style.size = style.bestFitMin;
  auto fits = [&](const std::string& text) { return Fonts::Get().Measure(text, style).x <= width; };
  if (fits(name)) return name;
  // If not even one letter fits, the name runs empty and the ellipsis is returned alone, whatever
  // its width.
  while (!name.empty() && !fits(name + "…")) {
    while (name.size() > 1 && (uint8_t(name.back()) & 0xc0) == 0x80) name.pop_back();  // whole letters
    // Takes the first byte of a UTF-8 letter after its continuation bytes: for "é" (C3 A9) the
    // loop above drops A9 and this drops C3.
    name.pop_back();
  }
  return name + "…";
}
void ShowName(Text& text, const std::string& name) {
  text.SetText(Shorten(name, text.Style(), text.GetObject().GetRect()->Width()));
}

// --- what the other one does ---

void BattleMatchDefenceTime_InfoCtrl::ShowInfo(std::string_view eventname, const std::string& who,
                                               const std::any& body) {
  constexpr float kLongestName = 260, kRound = 28;  // both ends of the pill
  // Null when the body holds anything but an int; the message then appears without an icon.
  const int* skill = std::any_cast<int>(&body);
  const char* text = eventname == Event::other_learn_skill ? "学习了"
                     : eventname == Event::other_dead      ? "死了"
                     : eventname == Event::other_reborn    ? "复活了"
                                                           : nullptr;
  if (!text) return;
  std::string name = Shorten(who, Text_Content->Style(), kLongestName);
  Text_Content->SetText(LanguageManager::Get().GetLanguageByTID(text, name));
  auto icon = eventname == Event::other_learn_skill && skill ? SpriteManager::GetSkillIconByID(*skill) : nullptr;
  Image_Icon->GetObject().SetActive(icon != nullptr);
  float words = Text_Content->GetLayoutSize(0).preferred, picture = 0;
  float way = LanguageManager::Get().IsArabic() ? -1 : 1;  // the picture is the last word
  if (icon) {
    Image_Icon->SetSprite(icon);
    picture = Image_Icon->GetObject().GetRect()->Width();
    // With centred pivots, 100 of words and a picture of 40 put the icon at 50 and the text at
    // -20. Together they reach from -70 to 70, in the middle of a pill 196 wide.
    Image_Icon->GetObject().GetRect()->SetAnchoredPosition({way * words / 2, 0});
  }
  Text_Content->GetObject().GetRect()->SetAnchoredPosition({-way * picture / 2, 0});
  child->GetRect()->SetSize({words + picture + 2 * kRound, child->GetRect()->Height()});
  constexpr float kSeconds = 3;
  // Otherwise the hiding still due from an earlier message could close this one too soon.
  shown_.End();
  Show(true);
  shown_.Kill(Sequence::Make(this).Wait(kSeconds).Call({this, [this] { Show(false); }}));
}
void BattleMatchDefenceTime_InfoCtrl::Show(bool show) {
  constexpr float kSeconds = 0.25f;
  child->SetActive(true);
  child->SetLocalScale(show ? Vec3{0, 0, 1} : Vec3{1, 1, 1});
  shown_.Kill(Sequence::Make(this).Append(ScaleTo(*child, show ? 1.f : 0.f, kSeconds)));
}

// --- the bar ---

void BattleMatchDefenceTime_ConditionCtrl::SetTime(int seconds) {
  Text_Time->SetText(Vyx::Util::Utils::GetSecond2String(seconds));
}
void BattleMatchDefenceTime_ConditionCtrl::SetMeScore(int score) {
  // No negative scores, so the share in UpdateProgress stays between 0 and 1.
  score_me_ = std::max(score, 0);
  Text_Me_Score->SetText(ToText(score_me_));
  UpdateProgress();
}
void BattleMatchDefenceTime_ConditionCtrl::SetOtherScore(int score) {
  score_other_ = std::max(score, 0);
  Text_Other_Score->SetText(ToText(score_other_));
  UpdateProgress();
}

void BattleMatchDefenceTime_ConditionCtrl::UpdateProgress() {
  // Two large int scores could overflow an int sum.
  int64_t all = int64_t(score_me_) + score_other_;
  float width = Progress_BG->Width(), height = Progress_Me->Height();
  // With 30 to 10 on a width of 400, mine is 300, the other's 100, and the light stands 100 right
  // of the middle.
  float mine = all == 0 ? width / 2 : width * float(score_me_) / float(all);
  Progress_Me->SetSize({mine, height});
  Progress_Other->SetSize({width - mine, height});
  Progress_Light->SetAnchoredPosition({mine - width / 2, 0});
  if (all == 0) return Pulse(nullptr);  // another match begins
  if (score_other_ == 0) return;
  if (score_me_ == score_other_) return pulse_.End();
  Pulse(score_me_ > score_other_ ? Text_Me_Name.get() : Text_Other_Name.get());
}

// Runs with score changes, so a name already held returns at once and its tween is not begun anew.
void BattleMatchDefenceTime_ConditionCtrl::Pulse(Text* name) {
  if (t_name_ == name) return;
  pulse_.End();
  // The loop can stop at any size between kSmall and kLarge, so the former name is set back by
  // hand, after its sequence has ended.
  if (t_name_) t_name_->GetObject().SetLocalScale({1, 1, 1});
  t_name_ = name;
  if (!name) return;
  constexpr float kSmall = 1.35f, kLarge = 1.5f, kSeconds = 0.1f;
  name->GetObject().SetLocalScale({kSmall, kSmall, 1});
  pulse_.Kill(Sequence::Make(this)
                  .Append(ScaleTo(name->GetObject(), kLarge, kSeconds).Ease(Ease::OutQuad))
                  .Loop(Sequence::kForever, Rounds::BackAndForth)
                  .Unscaled());
}
