// Which texts have no room, in any window and any language:
//
//   texts [NAME|NUMBER]...      all windows, when none is named
//
// A line for each: window, language, what is wrong, the object, its text. What is wrong: it sticks out of the screen,
// is cut by a mask, is drawn smaller than SMALL (15 design units; a screen has 720), breaks a word, or lies on another
// text. LANGUAGES=DE,RU; WIDTH=720: on that screen alone (it is 960 high).
#include <cstdio>
#include <cstdlib>
#include <set>
#include <sstream>

#include "app/driver.h"
#include "battle/play_battle.h"
#include "core/game_node.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "media/language_manager.h"
#include "tables/general.h"
#include "tests/harness/sample_windows.h"
#include "ui/label.h"
#include "ui/window_table.h"

using namespace engine;

namespace {

std::string Setting(const char* name, const char* usual) { return std::getenv(name) ? std::getenv(name) : usual; }

std::vector<std::string> Words(const std::string& list) {
  std::vector<std::string> words;
  std::stringstream text(list);
  for (std::string word; std::getline(text, word, ',');) words.push_back(word);
  return words;
}

Rect Common(Rect a, Rect b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.f), std::max(std::min(a.Top(), b.Top()) - y, 0.f)};
}
float Area(Rect rect) { return rect.width * rect.height; }

struct Seen {
  std::string path, text;
  Rect rect;   // of its letters, on the screen
  Rect shown;  // what masks leave of it
  float size = 0;
  bool brokenWord = false;
  const Object* window = nullptr;
};

bool IsInsideWord(const std::string& text, size_t at) {
  auto letter = [&](size_t i) { return std::isalnum(static_cast<unsigned char>(text[i])) || (text[i] & 0x80); };
  // Chinese and Japanese break anywhere.
  return at > 0 && at < text.size() && letter(at - 1) && letter(at) && static_cast<unsigned char>(text[at]) < 0xe1;
}

bool See(Text& text, Seen& seen) {
  if (!text.Active() || text.GetText().empty() || text.GetColour().a < 0.1f) return false;
  const TextLayout& letters = text.Letters();
  if (letters.glyphs.empty()) return false;
  Rect box = text.GetRect().LocalRect(), world = text.GetRect().WorldRect();
  if (box.width <= 0 || box.height <= 0) return false;
  float scale = world.width / box.width, left = 1e9f, right = -1e9f, low = 1e9f, high = -1e9f;
  for (const Glyph& glyph : letters.glyphs) {
    left = std::min(left, glyph.box.x), right = std::max(right, glyph.box.Right());
    low = std::min(low, glyph.box.y), high = std::max(high, glyph.box.Top());
  }
  const float edge = text.Style().outline;  // may lie on another text's edge
  left += edge, right -= edge, low += edge, high -= edge;
  seen.rect = {world.x + left * scale, world.y + low * scale, (right - left) * scale, (high - low) * scale};
  seen.shown = seen.rect;
  seen.size = letters.fontSize * scale;
  seen.text = text.GetText();
  for (uint32_t start : letters.lineStarts) seen.brokenWord |= IsInsideWord(seen.text, start);
  for (const Object* object = &text.GetObject(); object; object = object->Parent()) {
    if (auto* group = object->Get<CanvasGroup>(); group && group->alpha < 0.1f) return false;
    if (object->Get<RectMask>()) seen.shown = Common(seen.shown, object->GetRect()->WorldRect());
    if (object->name == "offset") seen.window = object;
    seen.path = std::string(object->name) + (seen.path.empty() ? "" : "/" + seen.path);
  }
  return Area(seen.shown) > 0;
}

std::vector<Seen> SeeAll(const Rect& screen) {
  std::vector<Seen> all;
  for (Text* text : Scene::Get().FindComponents<Text>()) {
    Seen one;
    if (See(*text, one) && Area(Common(one.rect, screen)) > 0) all.push_back(std::move(one));
  }
  return all;
}

class Findings {
 public:
  void Look(const UIResourceDefine::WindowData& row, const std::string& language, float height) {
    const float small = ParseNumber(Setting("SMALL", "15"), 15.f);
    const int window = row.id;
    const Rect screen{0, 0, 720, height};
    auto all = SeeAll(screen);
    std::erase_if(all, [&](auto& one) { return one.path.find(row.panel) == one.path.npos; });
    for (size_t i = 0; i < all.size(); ++i) {
      const Seen& one = all[i];
      auto tell = [&](const std::string& what) { Tell(window, language, what, one); };
      if (one.rect.x < 0 || one.rect.Right() > 720) tell("sticks out");
      if (one.shown.width < one.rect.width - 4) tell("is cut");
      if (one.size < small) tell("is small: " + std::to_string(int(one.size)));
      if (one.brokenWord) tell("breaks a word");
      for (size_t j = 0; j < i; ++j) {
        Rect both = Common(one.shown, all[j].shown);
        if (all[j].window == one.window && both.width > 3 && both.height > 5) tell("lies on \"" + all[j].text + "\"");
      }
    }
  }

 private:
  void Tell(int window, const std::string& language, const std::string& what, const Seen& one) {
    if (!told_.insert(std::to_string(window) + language + what + one.path + one.text).second) return;
    std::printf("%d %s %s: %s \"%s\"\n", window, language.c_str(), what.c_str(), one.path.c_str(), one.text.c_str());
  }
  std::set<std::string> told_;
};

// Labels that show one of many texts: those whose id begins and ends so.
constexpr struct {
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
    auto* label = object ? object->Get<Label>() : nullptr;
    if (!label) {
      std::fprintf(stderr, "%s has no label %s\n", family.made, family.label);
      continue;
    }
    for (const std::string& language : languages) {
      LanguageManager::Get().ChangeLanguage(language);
      for (const auto& row : TableTool::LocalModelManager::Get().Language_lauguage().GetAllBeans()) {
        if (!row.TID.starts_with(family.begin) || !row.TID.ends_with(family.end)) continue;
        label->Set(row.TID);
        const TextLayout& letters = label->Letters();
        const bool smallest = label->Style().bestFitMin > 0 && letters.fontSize <= label->Style().bestFitMin;
        const float over = letters.size.y - label->GetRect().Height();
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
  const auto languages = Words(Setting("LANGUAGES", "EN,CN_s,CN_t,ALB,FR,DE,ID,JP,KR,PT_BR,RU,ES_ES"));
  if (wanted.empty()) LookAtFamilies(languages);
  Findings findings;
  for (const std::string& width : Words(Setting("WIDTH", "443,720"))) {
    for (const auto& row : UIResourceDefine::All()) {
      if (!row.panel || row.id == WindowID_VideoPlay) continue;
      if (!wanted.empty() && !wanted.count(row.panel) && !wanted.count(std::to_string(row.id))) continue;
      const int pixels = ParseNumber(width, 443);
      Driver play({Resources::UsualFolder(), {}, false, pixels, 960});
      play.Frames(2);
      if (row.id == WindowID_Battle) {
        GameLogic::PlayBattle_Main();
      } else {
        if (row.State == UIResourceDefine::InBattle) BeginSampleRun(play);
        OpenSample(row.id);
      }
      play.Frames(row.id == WindowID_GameOver ? 480 : 150);
      for (const std::string& language : languages) {
        LanguageManager::Get().ChangeLanguage(language);
        play.Frames(4);
        findings.Look(row, language, 960 * 720 / float(pixels));
      }
      play.TakeFaults();
    }
  }
}
