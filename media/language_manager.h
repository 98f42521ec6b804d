// Every text that can be seen, by its id in the current language.
//
//   LanguageManager::Get().GetLanguageByTID("倒计时_s", seconds);
//
// The player's choice is stored; until there is one, the game follows the device.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/callback.h"
#include "engine/service.h"

namespace TableTool {
struct Language_lauguage;
}

class LanguageManager : public engine::Service<LanguageManager>, public core::Answers<core::Texts> {
 public:
  static constexpr const char *CN_s = "CN_s", *CN_t = "CN_t", *EN = "EN", *ABL = "ALB", *FR = "FR", *DE = "DE",
                              *ID = "ID", *JP = "JP", *KR = "KR", *PT_BR = "PT_BR", *RU = "RU", *ES_ES = "ES_ES";

  // The languages that the player can choose from.
  struct Choice {
    std::string_view code, name;
  };
  static constexpr std::array<Choice, 3> languagedic{{{"EN", "English"}, {"CN_s", "简体中文"}, {"CN_t", "繁體中文"}}};

  LanguageManager();

  // Placeholders %s1, %s2 … are filled with the arguments. An unknown id is reported and gives an empty text; without
  // any table the ids themselves are shown.
  std::string GetLanguageByTID(std::string_view tid, const std::vector<std::string>& arguments = {}) const override;
  template <class... Args>
  requires(sizeof...(Args) > 0 && (std::constructible_from<core::Argument, const Args&> && ...)) std::string
      GetLanguageByTID(std::string_view tid, const Args&... arguments)
  const { return GetLanguageByTID(tid, std::vector<std::string>{Vyx::Util::Utils::GetString(arguments)...}); }
  const std::string& GetString(const TableTool::Language_lauguage& row) const;  // as it stands in the table

  int GetLanguage() const { return currentLanguage_; }  // the device's number for it
  std::string GetLanguageString() const override;       // its code
  bool IsArabic() const { return currentLanguage_ == 1; }
  // Stores the choice and tells every window. An unknown code changes nothing.
  void ChangeLanguage(std::string_view code);
  engine::CallbackList<void()> onChange;  // before the windows hear of it

  std::string Level() const { return GetLanguageByTID("EquipUI_Level"); }
  std::string Count() const { return GetLanguageByTID("EquipUI_Count"); }
  std::string GetSecond(int second) const { return GetLanguageByTID("倒计时_s", second); }
  std::string GetStageLayer(int layer) const;   // chapter and room of a room counted through all chapters
  std::string GetSkillName(int skillId) const;  // empty for an unknown skill
  std::string GetSkillContent(int skillId) const;
  std::string GetEquipSpecialInfo(int equipid) const;  // empty when it has none
  static std::string GetRomanNumber(int value);        // 1 to 12, else empty

 private:
  std::string SkillText(const char* family, int skillId) const;
  int currentLanguage_;
};
