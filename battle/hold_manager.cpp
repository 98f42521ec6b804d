/*
 * Stocks a run ahead of time, so that bullets, effects and goods come out of pools that are
 * already filled. A reset clears what the last run left, fetches the atlases and takes step 0.
 * Each later step reads one table row and hands its lists to the bullets, to the effect pools or
 * to the sound manager. The number of the last step ties the two together: the reset lowers it,
 * and a step raises it.
 */
#include "battle/hold_manager.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/debugger.h"
#include "engine/numbers.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "tables/general.h"
#include "tables/model.h"
#include "tables/registry.h"

using core::Ask;

namespace {

constexpr engine::Vec3 kOutOfHearing{1000, 1000, 1000};

// Calls `make` with the id or path and the count of each entry: "1001,20".
template <class F>
void ForEach(const std::vector<std::string>& entries, F&& make) {
  for (const std::string& entry : entries) {
    size_t comma = entry.find(',');
    auto count = engine::ParseNumber<int>(comma == entry.npos ? "" : entry.substr(comma + 1));
    if (count) {
      make(entry.substr(0, comma), *count);
    } else {
      Debugger::LogFormat("PreLoad: \"{0}\" is no name and count", entry);
    }
  }
}

// All are taken before any goes back: then so many wait in the pool.
void Fill(TemplatePool& pool, const std::string& path, int count) {
  std::vector<engine::Object*> taken;
  for (int i = 0; i < count; ++i) taken.push_back(pool.Get(path));
  for (engine::Object* object : taken) pool.Cache(object);
}

}  // namespace

HoldManager* GameLogic::Hold() { return HoldManager::Instance(); }

void HoldManager::BattleDataReset() {
  BattleModuleData::Get().Reset();
  Ask<battle::Transformation>().ClearEnergy();
  Ask<battle::Guide>().ForgetBossInfo();  // of a boss that the last run left standing
  // Has to come before PreLoad(0): -1 is below 0, so the step is taken. With the last run's number
  // still here it would return at once.
  mPreLoadCount_ = -1;
  // Of the windows that open in the middle of a fight.
  for (const char* pictures : {"skillicon", "uicommon", "charui"}) {
    ResourceManager::GetAtlas(std::string("atlas/") + pictures);
  }
  PreLoad(0);
}

void HoldManager::PreLoad(int id) {
  auto* row = Tables().Preload_load().GetBeanById(id);
  ReleaseManager* release = GameLogic::Release();
  // Without a row or a release manager it leaves before the step is noted, so the same id can be
  // tried again. Steps passed over are not made up for: after 3, a call with 2 does nothing.
  if (!row || !release || mPreLoadCount_ >= id) return;
  mPreLoadCount_ = id;
  for (bool hero : {true, false}) {
    ForEach(hero ? row->PlayerBulletsPath : row->BulletsPath, [hero](const std::string& name, int count) {
      // A name that is no number is passed over without a word in the log, unlike an entry without
      // a count.
      if (auto bullet = engine::ParseNumber<int>(name)) Ask<battle::Bullets>().Prepare(*bullet, count, hero);
    });
  }
  ForEach(row->EffectsPath, [&](const std::string& path, int count) { Fill(release->Effect(), path, count); });
  ForEach(row->MapEffectsPath, [&](const std::string& path, int count) { Fill(release->MapEffect(), path, count); });
  ForEach(row->GoodsPath, [&](const std::string& id, int count) { Fill(release->Effect(), "Game/Food/" + id, count); });
  for (int sound : row->SoundPath) SoundManager::Get().PlayHitted(sound, kOutOfHearing, 0);
}
