// Which texts have no room, in any window and any language:
//
//   texts [NAME|NUMBER]...      all windows, when none is named
//
// A line for each: language, window, text, and what Reader finds wrong with it (player/reader.h).
// LANGUAGES=DE,RU; WIDTH=720: on that screen alone (it is 960 high).
#include <cstdio>
#include <set>

#include "app/driver.h"
#include "battle/play_battle.h"
#include "core/game_node.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "engine/ui/text.h"
#include "media/language_manager.h"
#include "player/reader.h"
#include "player/sample_windows.h"
#include "tables/general.h"
#include "tools/sheet.h"
#include "ui/label.h"
#include "ui/window_table.h"

using namespace engine;

namespace {

// Labels that show one of many texts: those whose id begins and ends so.
constexpr struct {
  // The label is looked up inside what is made. An empty end fits every id, while "50" with "info"
  // takes only ids such as 5012info.
  const char *made, *label, *begin, *end;
} kFamilies[] = {
    {"Kit/SkillCard", "Text_Name", "技能名称", ""},
    {"Kit/SkillCard", "Text_Content", "技能描述", ""},
    {"Event/Card", "Text_Info", "技能描述", ""},
    {"UIPanel/BattleLoadUIPanel", "ani_canvasgroup/Text_Content", "advice_", ""},
    {"Kit/Talk", "talkGameobject/Text_Content", "Talk_", ""},
    {"Kit/BossCard", "Text_Des", "50", "info"},
    {"UIPanel/EquipInfoUIPanel", "Text_Info", "装备描述", ""},
    {"UIPanel/StageListUIPanel", "Text_Info", "ChapterInfo_", ""},
};

// A text that is as small as its label allows, or higher than that.
void LookAtFamilies(const std::vector<std::string>& languages) {
  Driver play({Resources::UsualFolder(), {}, false, 443, 960});
  play.Frames(2);
  for (auto& family : kFamilies) {
    Object* made = MakeFrom(family.made, GameNode::m_Front3);
    Object* object = made ? made->FindDeep(family.label) : nullptr;
    // A failure at either step before ends in a null label too, so one check covers all three.
    auto* label = object ? object->Get<Label>() : nullptr;
    if (!label) {
      std::fprintf(stderr, "%s has no label %s\n", family.made, family.label);
      continue;
    }
    for (const std::string& language : languages) {
      LanguageManager::Get().ChangeLanguage(language);
      for (const auto& row : Tables().Language_lauguage().GetAllBeans()) {
        if (!row.TID.starts_with(family.begin) || !row.TID.ends_with(family.end)) continue;
        label->Set(row.TID);
        const TextLayout& letters = label->Letters();
        // A label whose bestFitMin is 0 has no smallest size and is judged by its height alone.
        const bool smallest = label->Style().bestFitMin > 0 && letters.fontSize <= label->Style().bestFitMin;
        const float over = letters.size.y - label->GetRect().Height();
        // Less than two units too high is let pass, unless the letters are at their smallest.
        // Those are reported even when they fit, which is why the height printed below stops at 0.
        if (!smallest && over < 2) continue;
        std::printf("%s %s %s: size %d, %d too high: \"%s\"\n", family.made, language.c_str(), row.TID.c_str(),
                    int(letters.fontSize), int(std::max(over, 0.f)), label->GetText().c_str());
      }
    }
    Destroy(made);
  }
}

}  // namespace

int main(int count, char** arguments) {
  const std::set<std::string> wanted(arguments + 1, arguments + count);
  const auto languages = SettingList("LANGUAGES", "EN,CN_s,CN_t,ALB,FR,DE,ID,JP,KR,PT_BR,RU,ES_ES");
  // Goes through labels and not windows, so it is left out when windows are named.
  if (wanted.empty()) LookAtFamilies(languages);
  for (const std::string& width : SettingList("WIDTH", "443,720")) {
    Reader reader;
    reader.strict = true;
    // Asks for the language at the moment of the fault; the loop below has set it before each
    // reading.
    reader.onBad = [](const std::string& what, const Object&) {
      std::printf("%s %s\n", LanguageManager::Get().GetLanguageString().c_str(), what.c_str());
    };
    for (const auto& row : UIResourceDefine::All()) {
      if (!row.panel || row.id == WindowID_VideoPlay) continue;
      // A window can be named by its panel or by its number.
      if (!wanted.empty() && !wanted.count(row.panel) && !wanted.count(std::to_string(row.id))) continue;
      const int pixels = ParseNumber(width, 443);
      // Each window gets a game of its own at each width, so that nothing opened earlier lies over
      // it.
      Driver play({Resources::UsualFolder(), {}, false, pixels, 960});
      play.Frames(2);
      if (row.id == WindowID_Battle) {
        GameLogic::PlayBattle_Main();
      } else {
        // Windows that belong in a battle get a run under way before they are opened.
        if (row.State == UIResourceDefine::InBattle) BeginSampleRun(play);
        OpenSample(row.id);
      }
      play.Frames(row.id == WindowID_GameOver ? 480 : 150);
      for (const std::string& language : languages) {
        LanguageManager::Get().ChangeLanguage(language);
        // The window stays open while the language changes; these frames give its labels time to
        // take on the new texts before they are read.
        play.Frames(4);
        reader.ReadAll();
      }
      // Takes the game's own faults and drops them, so that only what the reader finds is printed.
      play.TakeFaults();
    }
  }
}
