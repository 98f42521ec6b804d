/*
 * Presents a level just reached, while the game's time is held. OnOpen takes its data from the
 * proxy, then lines up badge, title and rewards on one timeline, at whose end the close control
 * appears; unlocked modules are set out at once beside it. Clones are handed to whileOpen, which
 * ties them to this opening. Closing calls the callback that came with the data, and a waiting
 * sequence such as that of the level bar goes on from there.
 */
#include "screens/main/level_up_window.h"

#include "battle/game_logic.h"
#include "core/player_prefs.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "ui/gold_text_ctrl.h"
#include "ui/grid.h"

using namespace engine;

namespace {

constexpr float kPopped = 0.3f;                   // from one thing to the next
constexpr int kGrown = 5000007, kGift = 1000008;  // sounds

void PopIn(Sequence& sequence, Object& object, int sound = 0) {
  object.SetActive(true);
  // The scale is set now, although the turn of the object may come later, so it is active but has
  // no size until then.
  object.SetLocalScale({0, 0, 1});
  if (sound > 0) sequence.Call([sound] { SoundManager::Get().PlayUI(sound); });
  // Growing takes 0.225 seconds and the wait fills up to kPopped, so things follow each other
  // every 0.3 seconds.
  sequence.Append(Pop(object, 1.5f, 1, 0.225f)).Wait(kPopped - 0.225f);
}

}  // namespace

void UnlockModuleOne::Init(const std::string& sprite, const std::string& name, const std::string& info) {
  Image_Icon->SetSprite(SpriteManager::GetUICommon(sprite));
  Text_Name->Set(name);
  Text_Info->Set(info);
}

void LevelUpUICtrl::OnInit() {
  copyreward->SetActive(false);
  unlockModuleOne->SetActive(false);
  mCloseCtrl->OnClose = [this] { CloseWindow(); };
}

void LevelUpUICtrl::OnOpen() {
  whileOpen.Keep(GameLogic::HoldTime());
  // Hidden until the timeline has run: with two rewards, five things take 1.5 seconds.
  mCloseCtrl->Show(false);
  const auto* given = Arguments<LevelUpProxy>();
  // Opened without arguments, the window works on an empty transfer, so the code below needs no
  // test for null.
  mTransfer = given ? *given : LevelUpProxy::Transfer();
  Text_Level->SetText(ToText(mTransfer.reached.level));
  // Settings reach the disk before the save: noted together with the prize of the first run, this could be all that a
  // phone kept of it.
  if (mTransfer.reached.level == 2) PlayerPrefsEncrypt::SetBool("guide_battle", true);
  Sequence& sequence = Timeline();
  SoundManager::Get().PlayUI(kGrown);
  // Each call appends to the same sequence, so the order of this list is the order on the screen,
  // and the rewards follow it.
  for (Object* object : {LevelUpItem.get(), Badge.get(), &mLineCtrl->GetObject()}) PopIn(sequence, *object);
  ShowRewards(sequence);
  sequence.Call([this] { mCloseCtrl->Show(true); });
  CheckUnlockModule();
}

void LevelUpUICtrl::ShowRewards(Sequence& sequence) {
  Grid rows{1, {0, 70}, {}};
  int shown = 0;
  for (const TableTool::DropData& reward : mTransfer.reached.rewards) {
    // Other kinds of reward get no cell. `shown` counts just the placed ones, so skipping leaves
    // no gap in the grid.
    if (reward.type != TableTool::PropType::eCurrency) continue;
    Object& one = Clone(*copyreward, rewardparent.get());
    // A clone that outlived this opening would stand among those of the next one.
    whileOpen.Add(one, [&one] { Destroy(&one); });
    rows.Place(one, shown++);
    PopIn(sequence, one, kGift);
    one.Get<GoldTextCtrl>()->SetCurrencyType(TableTool::CurrencyType(reward.id));
    one.Get<GoldTextCtrl>()->SetAdd(reward.count);
  }
}

void LevelUpUICtrl::CheckUnlockModule() {
  int level = mTransfer.reached.level;
  const auto* row = Tables().Unlock_module().GetBeanById(level);
  // A level may have no row, and a row alone is not enough: modules are announced at levels 2, 3
  // and 5.
  bool opens = row && (level == 2 || level == 3 || level == 5);
  // `opens` is tested before `row` is used, which may be null. Name and Des must be at least as
  // long as Icon, whose length bounds the loop.
  for (size_t i = 0; opens && i < row->Icon.size(); ++i) {
    Object& one = Clone(*unlockModuleOne, unlockModuleOne->Parent());
    whileOpen.Add(one, [&one] { Destroy(&one); });
    one.SetActive(true);
    one.Get<UnlockModuleOne>()->Init(row->Icon[i], row->Name[i], row->Des[i]);
  }
  Text_UnlockModudle->GetObject().SetActive(opens);
  GetObject().Find("Figure")->SetActive(!opens);  // it stands in their place
}

void LevelUpUICtrl::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  Text_LevelUp->SetText(texts.GetLanguageByTID("levelup_title"));
  mLineCtrl->SetFontSize(40);
  mLineCtrl->SetText(texts.GetLanguageByTID("levelup_rewards"));
}

// Emptied before it is called, so it runs once for each transfer, even if the callback opens this
// window again and fills mTransfer anew.
void LevelUpUICtrl::OnClose() { std::exchange(mTransfer.onclose, {})(); }
