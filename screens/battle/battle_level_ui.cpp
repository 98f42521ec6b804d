/*
 * Drives the battle window: notifications of the run become bars, texts and windows, and the
 * buttons act on the energy manager and the hero. Level-ups queue in levelupCount_; the first
 * opens a choice after a short wait, and closing one choice opens the next. A boss's introduction
 * and the callback given to WhenChosen wait for such choices, and FrameStep checks each frame
 * whether they can go on. OnOpen hooks the window into the shared energy manager, and OnClose has
 * to unhook it.
 */
#include "screens/battle/battle_level_ui.h"

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "ads/play_ad.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "maps/goods_kinds.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/add_log.h"
#include "save/heroes.h"
#include "save/purse.h"
#include "save/super_skills.h"
#include "screens/battle/choose_skill.h"
#include "screens/guide/guide_manager.h"
#include "sdk/pay_and_ad_utils.h"
#include "skills/change_energy_manager.h"
#include "ui/window_ui.h"

using engine::ToText;

namespace {

constexpr int kLevelUpSound = 5000007, kBonusVideo = -23;
constexpr int kIce = 1000017, kTwins = 1000043, kStrength = 8000012;  // skills

ChangeEnergyManager& Energy() { return ChangeEnergyManager::Get(); }
using GameLogic::Hero;

std::shared_ptr<engine::Sprite> PictureOfHero(std::string what) {
  // For hero 1001, "Super" gives the sprite "Super1001" and an empty string gives "1001".
  return ResourceManager::GetSprite("humanicon", what + ToText(LocalSave::mHeroData().Current().heroID));
}

// Who has not chosen a super skill sees the picture of its hero.
std::shared_ptr<engine::Sprite> PictureOfSuperSkill() {
  auto& skills = LocalSave::mSuperSkillData();
  return skills.currentSuperSkillID ? SpriteManager::GetSuperIcon(skills.InRuns()) : PictureOfHero("Super");
}

// What a video may bring, and whether that does anything for this hero in this run.
struct Bonus {
  // Asked when the bonus is drawn and again each frame for the button, so it must be cheap and
  // change nothing.
  bool (*works)(const EntityHero& hero);
  void (*give)(EntityHero& hero);
};
bool Attacks() { return BattleModuleData::Get().Rules().AttackEnable; }
// The index of a row is kept in bonus_ and names its picture, "GameStartBuff0" for the first, and
// BuffadCount cuts the list from its end. Moving a row therefore changes its picture and whether
// it can be drawn.
constexpr Bonus kBonuses[] = {
    {[](const EntityHero& hero) { return Attacks() && !hero.HasSkill(kIce); },
     [](EntityHero& hero) { hero.LearnSkill(kIce); }},
    {[](const EntityHero&) { return Attacks(); }, [](EntityHero&) { Energy().UseEnergy /= 2; }},
    {[](const EntityHero&) { return !Energy().EnergyFull() && !Energy().IsChangeState(); },
     [](EntityHero&) { Energy().AddEnergy(battle::Transformation::FULL); }},
    {[](const EntityHero& hero) { return Attacks() && !hero.m_EntityData->mBabies.empty() && !hero.HasSkill(kTwins); },
     [](EntityHero& hero) { hero.AddSkill(kTwins); }},
    {[](const EntityHero& hero) { return Attacks() && !hero.HasSkill(kStrength); },
     [](EntityHero& hero) { hero.LearnSkill(kStrength); }},
};

}  // namespace

void BattleLevelUICtrl::Fields(engine::Fields& f) {
  MediatorCtrlBase::Fields(f);
  f(FIELDS(mExpCtrl, mHPCtrl, mLevelWaveCtrl, mAchieveCtrl, bossInfo, mTalkCtrl, Text_Gold, Image_Gold, Top,
           Button_Pause, Button_Change, Button_SuperSkill, Button_BuffAd, Image_ChangeEnergy, Image_SuperSkill,
           Image_SuperSkillMask, Image_BuffAd, ImageChange, Sprite_Icon, ChangeAni, ImageButtonChange, fire,
           Text_SuperSkillTime, BuffadCount));
}

void BattleLevelUICtrl::OnInit() {
  Button_Pause->onClick = [this] {
    if (CanPause()) WindowUI::ShowWindow(WindowID_Pause);
  };
  Button_Change->onClick = {this, &BattleLevelUICtrl::ChangeForm};
  Button_SuperSkill->onClick = {this, &BattleLevelUICtrl::UseSuperSkill};
  Button_BuffAd->onClick = {this, &BattleLevelUICtrl::TakeBonus};
  bossInfo->onStart = {this, &BattleLevelUICtrl::StartBoss};
}

void BattleLevelUICtrl::OnOpen() {
  levelupCount_ = 0;  // what the last run left waiting
  afterChoice_ = {};
  bossWaits_ = false;
  Energy().action = {this, &BattleLevelUICtrl::UpdateSlider};
  Energy().action1 = {this, [this] { FlyBy("Change", PictureOfHero("")); }};
  // The second bonus halves this to 2. Setting it at each opening keeps that from carrying over
  // into the next run.
  Energy().UseEnergy = 4;
  UpdateSlider();
  DrawBonus();
  ImageChange->SetSprite(PictureOfHero(""));
  Sprite_Icon->SetSprite(PictureOfSuperSkill());
  bool guided = GuideManager::Get().GetNeedGuide();
  Button_Pause->GetObject().SetActive(!guided);

  WindowUI::CloseCurrency();
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eBattle);
  if (CameraControlM* camera = CameraControlM::Instance()) camera->PlayStartAnimate();
  if (AddLog* log = AddLog::Instance()) log->disper = false;  // also where no PLAY has begun the run
  mExpCtrl->Init();
  mExpCtrl->Show(!GameLogic::Challenge());
  mHPCtrl->Show(false);
  mAchieveCtrl->Show(BattleModuleData::Get().Challenge_ismainchallenge());
  mLevelWaveCtrl->SetInfo({});
  Text_Gold->SetText(ToText(int64_t(BattleModuleData::Get().GetGold())));
  GameLogic::SetGameState(GameLogic::EGameState::Gaming);
}

void BattleLevelUICtrl::OnClose() {
  // What still waits for a choice is dropped here, not called.
  afterChoice_ = {};
  // Otherwise the wait for a choice could run out after the window has closed.
  if (seq_levelup_) seq_levelup_->Kill();
  mExpCtrl->DeInit();
  mHPCtrl->HideBossWarning();
  bossInfo->Hide();
  mTalkCtrl->Clear();
  // The manager is shared and would go on holding callbacks into this window.
  Energy().action = {};
  Energy().action1 = {};
  GameLogic::SetGameState(GameLogic::EGameState::Over);
  if (GameLogic::Release()) GameLogic::Release()->Release();
}

void BattleLevelUICtrl::OnHandleNotification(const Notification& notification) {
  using namespace NotifyConst;
  if (notification == BATTLE_GET_GOLD) {
    Text_Gold->SetText(ToText(int64_t(BattleModuleData::Get().GetGold())));
  } else if (notification == BATTLE_GAMEOVER) {
    WindowUI::ShowWindow(WindowID_GameOver);
  } else if (notification == BATTLE_UI_BOSSHP_UPDATE) {
    ShowBoss();
  } else if (notification == BATTLE_EXP_UP) {
    mExpCtrl->ExpUP();
  } else if (notification == BATTLE_LEVEL_UP) {
    if (GameLogic::Challenge()) return;
    SoundManager::Get().PlayUI(kLevelUpSound);
    // Only the first level-up opens a choice. After three in a row the count is 3, and each
    // closing choice takes one off and opens the next until it is 0.
    if (++levelupCount_ == 1) OpenLevelUpUI();
  } else if (notification == BATTLE_CHOOSESKILL_TO_BATTLE_CLOSE) {
    // A close without a counted level-up must not lead to -1: the next level-up would then bring
    // the count to 0 instead of 1 and open nothing.
    levelupCount_ = std::max(0, levelupCount_ - 1);
    if (levelupCount_ > 0) OpenLevelUpUI();
  } else if (notification == BATTLE_ROOM_TYPE) {
    const int* type = notification.Get<int>();
    // In a boss room ShowBoss decides about both bars. A notification without a type is handled
    // like that of another room.
    if (type && *type == int(RoomType::eBoss)) return;
    mHPCtrl->Show(false);
    mExpCtrl->Show(!GameLogic::Challenge());
  } else if (notification == Mode_Level::Currency_BattleKey) {
    bool shown = notification.Get<bool>() != nullptr && *notification.Get<bool>();
    shown ? WindowUI::ShowCurrency(WindowID_CurrencyBattleKey) : WindowUI::CloseCurrency();
  } else if (notification == NotifyConst::BattleUI::level_wave_update) {
    if (auto* waves = notification.Get<BattleLevelWaveData>()) mLevelWaveCtrl->SetInfo(*waves);
  }
}

std::any BattleLevelUICtrl::OnGetEvent(std::string_view eventName) {
  return eventName == "Event_GetGoldPosition" ? std::any(Image_Gold->Position()) : std::any();
}

// Calls back at once if no level waits; otherwise FrameStep does it later. There is room for one
// callback, so a second call replaces the first.
void BattleLevelUICtrl::WhenChosen(std::function<void()> then) {
  if (!LevelWaits()) return then();
  afterChoice_ = std::move(then);
}

bool BattleLevelUICtrl::LevelWaits() const {
  const EntityHero* hero = Hero();
  // The hero's level may be ahead of the bar before a level-up has been counted: hero at 4, bar at
  // 3 and count 0 still means waiting. A bar at level 0 is not compared.
  return levelupCount_ > 0 || (hero && mExpCtrl->Level() > 0 && hero->m_EntityData->Level > mExpCtrl->Level());
}

void BattleLevelUICtrl::OpenLevelUpUI() {
  if (GameLogic::Challenge()) return;
  // The hero rises once for each choice. ChooseSoon is kept apart because it may repeat itself,
  // and that must not raise the hero again.
  if (EntityHero* hero = Hero()) hero->LevelUp();
  ChooseSoon();
}

// Who has died meanwhile chooses after rising, and who looks at another window after that.
void BattleLevelUICtrl::ChooseSoon() {
  constexpr float kUntilChoice = 0.8f;
  // When the wait is over and the hero is dead or the game paused, another 0.8 s begins; outside a
  // game it gives up. The level passed on leaves out those still queued: with the bar at 5 and
  // three counted, the choices are for 5 - 2 = 3, then 4, then 5.
  seq_levelup_ = &engine::Sequence::Make(this).Wait(kUntilChoice).Call([this] {
    if (!GameLogic::InGame() || !Hero()) return;
    if (Hero()->GetIsDead() || GameLogic::Paused()) return ChooseSoon();
    // Others that the bar has passed already wait behind this one.
    ChooseSkillProxy::Open(ChooseSkillProxy::eLevel, mExpCtrl->Level() - std::max(levelupCount_ - 1, 0));
  });
}

// --- bosses ---

void BattleLevelUICtrl::ShowBoss() {
  auto& guide = GuideManager::Get();
  bool known = !guide.NeedShowBossInfo();
  // An unknown boss is held back while a choice is open or about to open; FrameStep then calls
  // again. The introduction opens once, even if boss notifications keep coming, and the health bar
  // stays hidden until it has been seen.
  bossWaits_ = !known && ChoosesSkill();
  if (bossWaits_) return;
  if (!known && !bossInfo->IsShow()) {
    TipsManager::Clear();  // nothing stands over its face
    mHPCtrl->ShowBossWarning();
    bossInfo->Show(guide.showBossId);
  }
  mHPCtrl->Show(known);
  if (known) mHPCtrl->UpdateBossHP(BattleModuleData::Get().GetBossHPPercent());
  // The two bars exclude each other: experience gives way while the boss's health shows.
  mExpCtrl->Show(!mHPCtrl->IsShow() && !GameLogic::Challenge());
}

// Who comes into its room with a new level chooses first.
bool BattleLevelUICtrl::ChoosesSkill() const { return seq_levelup_ || WindowUI::IsWindowOpened(WindowID_ChooseSkill); }

void BattleLevelUICtrl::StartBoss() {
  // This comes before ShowBoss, which asks the guide whether the boss is known and would otherwise
  // not show its health.
  GuideManager::Get().BossInfoSeen();
  mHPCtrl->HideBossWarning();
  TipsManager::Clear();  // its name stands there now
  if (GameLogic::Release()) GameLogic::Release()->Game().UpdateStick();
  ShowBoss();
  BossRises();
  mTalkCtrl->TalkAgain();
}

// The floor says what has come.
void BattleLevelUICtrl::BossRises() {
  if (!GameLogic::Release()) return;
  // Each living boss gets its own effect, if one can be had; the shake after the loop comes once,
  // however many there are.
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (!one || one->GetIsDead() || GetGoodType(one->ClassID) != MapGoodType::Boss) continue;
    if (engine::Object* effect = GameLogic::EffectGet("Effect/Battle/BossRises")) effect->SetPosition(one->position());
  }
  GameLogic::CameraShake(GameLogic::CameraShakeType::Crit);
}

// --- the other form ---

void BattleLevelUICtrl::ChangeForm() {
  if (!Energy().CanChange()) return;
  mTalkCtrl->Act();
  Energy().ChangeZorvik();
  int hero = LocalSave::mHeroData().Current().heroID;
  bool known = hero >= 1001 && hero <= 1008;  // each has a theme
  // Hero 1001 gives music 3 and hero 1008 gives 10, while others fall back to 0. The themes in the
  // enum must therefore keep the order of the heroes.
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType(known ? hero - 998 : 0));
  UpdateSlider();
}

void BattleLevelUICtrl::FlyBy(const char* way, std::shared_ptr<engine::Sprite> picture) {
  // The picture is changed first, so that the animation doesn't start with the one of the last
  // flight.
  ImageButtonChange->SetSprite(std::move(picture));
  ChangeAni->SetTrigger(way);
}

void BattleLevelUICtrl::UseSuperSkill() {
  bool can = Energy().CanUseSuperSkill();
  // Counted before the return, so that a press that comes too early is logged as well.
  SDKTool::CountPage(SDKTool::kInRun, can ? "ClickSuperSkill_Succedbutton" : "ClickSuperSkill_Failbutton");
  if (!can) return;
  mTalkCtrl->Act();
  FlyBy("Super", PictureOfSuperSkill());
  OnDoubleClick();
  Energy().CloseOnClick();
  Energy().SetSuperSkillTime();
}

void BattleLevelUICtrl::UpdateSlider() {
  Energy().ChangeHuman();
  // The casts keep the fraction: 30 of 120 gives 0.25, where whole numbers would give 0.
  Image_ChangeEnergy->SetFillAmount(float(Energy().Energy) / float(Energy().MaxEnergy));
  fire->SetActive(Energy().EnergyFull() && !Energy().IsChangeState());
}

// In the first run each comes when it is taught.
void BattleLevelUICtrl::ShowButtons() {
  Button_Change->GetObject().SetActive(!GuideManager::Get().GetNeedGuide() || mTalkCtrl->KnowsChange());
  Button_SuperSkill->GetObject().SetActive(Energy().IsChangeState() && !mTalkCtrl->TeachesChange());
  // The order matters: kNone is no index into the table, and works needs a hero. As this runs each
  // frame, the offer disappears once it would do nothing, for instance when the hero has learnt
  // the skill meanwhile.
  Button_BuffAd->GetObject().SetActive(bonus_ != kNone && Hero() && kBonuses[bonus_].works(*Hero()));
}

void BattleLevelUICtrl::FrameStep() {
  if (!IsOpen()) return;
  ShowButtons();
  // Makes up for the boss that ShowBoss held back, as soon as the choice is over.
  if (bossWaits_ && !ChoosesSkill()) ShowBoss();
  // The member is emptied before the call, so the callback can itself use WhenChosen without its
  // new entry being wiped.
  if (afterChoice_ && !LevelWaits()) std::exchange(afterChoice_, {})();
  Top->alpha = WindowUI::IsWindowOpened(WindowID_Currency) ? 0 : 1;
  mHPCtrl->SetAlpha(Top->alpha);
  Image_SuperSkill->SetFillAmount(Energy().currrentSuperEngryFillOut());
  Image_SuperSkillMask->SetFillAmount(Energy().currrentTimeFillOut());
  // Rounded up, so 0.2 s still shows 1 and the number goes away only when the time is over.
  int left = int(std::ceil(Energy().SuperSkillCollTime()));
  Text_SuperSkillTime->GetObject().SetActive(left > 0);
  if (left > 0) Text_SuperSkillTime->SetText(ToText(left));
}

// --- a bonus for a video ---

void BattleLevelUICtrl::DrawBonus() {
  std::vector<int> working;
  // Without a hero nothing is collected, and so nothing offered. With BuffadCount at 3 and a hero
  // who has the ice skill, rows 1 and 2 can remain, and one of them is drawn evenly.
  for (int i = 0; i < std::min(BuffadCount, int(std::size(kBonuses))) && Hero(); ++i) {
    if (kBonuses[i].works(*Hero())) working.push_back(i);
  }
  bool offered = !working.empty() && !GuideManager::Get().GetNeedGuide();
  bonus_ = offered ? working[size_t(GameLogic::Random(0, int(working.size())))] : kNone;
  if (offered) Image_BuffAd->SetSprite(ResourceManager::GetSprite("battleuis", "GameStartBuff" + ToText(bonus_)));
}

void BattleLevelUICtrl::TakeBonus() {
  if (GameLogic::Paused()) return;  // it has been asked for already, or another window waits
  auto give = [this, me = Self<BattleLevelUICtrl>()] {
    EntityHero* hero = Hero();
    // The video may end after the window has closed or gone, so the handle is tested before
    // members are touched.
    if (!me || !IsOpen() || !hero || bonus_ == kNone) return;
    // Clearing bonus_ in the same step makes one video pay once: a second answer finds kNone and
    // returns. ShowButtons then hides the button without waiting for the next frame.
    kBonuses[std::exchange(bonus_, kNone)].give(*hero);
    ShowButtons();
  };
  playAd(kBonusVideo, "GetBuffADCall", give);
}
