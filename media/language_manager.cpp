/*
 * Turns a text id into the words the player sees. One number, currentLanguage_, stands for the
 * language: kLanguages leads from it to a code, and kColumns from the code to the column of a
 * table row. The constructor picks the number from the stored choice or the device, and
 * ChangeLanguage replaces it, going from code to number. GetLanguageByTID does the main work of
 * finding the row, filling in arguments and joining Arabic letters; the methods for stages and
 * skills build an id and go through it.
 */
#include "media/language_manager.h"

#include "core/error_reports.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/text/right_to_left.h"
#include "tables/chapters.h"
#include "tables/general.h"
#include "tables/registry.h"
#include "tables/skills.h"

using TableTool::Language_lauguage;
using Vyx::Util::Utils::GetString;

namespace {

constexpr const char* kStored = "LocalLanguage";
constexpr int kChinese = 6, kChineseSimplified = 40;

struct SystemLanguage {
  int number;
  std::string_view name, code;
};
// Of several with one code the first is stored for it.
constexpr SystemLanguage kLanguages[] = {
    {6, "Chinese", "CN_s"},
    {40, "ChineseSimplified", "CN_s"},
    {41, "ChineseTraditional", "CN_t"},
    {10, "English", "EN"},
    {0, "Afrikaans", "EN"},
    {1, "Arabic", "ALB"},
    {2, "Basque", "EN"},
    {3, "Belarusian", "RU"},
    {4, "Bulgarian", "EN"},
    {5, "Catalan", "EN"},
    {7, "Czech", "EN"},
    {8, "Danish", "EN"},
    {9, "Dutch", "EN"},
    {11, "Estonian", "EN"},
    {12, "Faroese", "EN"},
    {13, "Finnish", "EN"},
    {14, "French", "FR"},
    {15, "German", "DE"},
    {16, "Greek", "EN"},
    {17, "Hebrew", "EN"},
    {18, "Hungarian", "EN"},
    {19, "Icelandic", "EN"},
    {20, "Indonesian", "ID"},
    {21, "Italian", "EN"},
    {22, "Japanese", "JP"},
    {23, "Korean", "KR"},
    {24, "Latvian", "EN"},
    {25, "Lithuanian", "EN"},
    {26, "Norwegian", "EN"},
    {27, "Polish", "EN"},
    {28, "Portuguese", "PT_BR"},
    {29, "Romanian", "EN"},
    {30, "Russian", "RU"},
    {31, "SerboCroatian", "EN"},
    {32, "Slovak", "EN"},
    {33, "Slovenian", "EN"},
    {34, "Spanish", "ES_ES"},
    {35, "Swedish", "EN"},
    {36, "Thai", "EN"},
    {37, "Turkish", "EN"},
    {38, "Ukrainian", "EN"},
    {42, "Unknown", "EN"},
    {39, "Vietnamese", "EN"},
};

// Null for a number that the table does not hold, so each caller needs its own fallback.
const SystemLanguage* Find(int number) {
  for (const SystemLanguage& language : kLanguages) {
    if (language.number == number) return &language;
  }
  return nullptr;
}

// The second half of the way from number to text: 30 gives "RU" in kLanguages, and "RU" gives the
// member RU here. A code used above but absent here would show the EN column.
constexpr std::pair<std::string_view, std::string Language_lauguage::*> kColumns[] = {
    {"CN_s", &Language_lauguage::CN_s},   {"CN_t", &Language_lauguage::CN_t}, {"EN", &Language_lauguage::EN},
    {"ALB", &Language_lauguage::ALB},     {"FR", &Language_lauguage::FR},     {"DE", &Language_lauguage::DE},
    {"ID", &Language_lauguage::ID},       {"JP", &Language_lauguage::JP},     {"KR", &Language_lauguage::KR},
    {"PT_BR", &Language_lauguage::PT_BR}, {"RU", &Language_lauguage::RU},     {"ES_ES", &Language_lauguage::ES_ES},
};

// True when there was something to replace.
bool ReplaceAll(std::string& text, std::string_view old, std::string_view by) {
  // `old` must not be empty: an empty string is found at every position, and the loop would not
  // end.
  bool found = false;
  // The search goes on behind the inserted text, so a replacement that itself contains `old` is
  // not replaced again and the loop ends.
  for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += by.size()) {
    text.replace(at, old.size(), by);
    found = true;
  }
  return found;
}

}  // namespace

// -1 marks that nothing is stored, so a stored 0 still counts as a choice. The device's number is
// not written back; without a choice it is asked for anew at the next start.
LanguageManager::LanguageManager() : currentLanguage_(PlayerPrefsEncrypt::GetInt(kStored, -1)) {
  if (currentLanguage_ >= 0) return;
  currentLanguage_ = engine::Device::Get().language;
  if (currentLanguage_ == kChinese) currentLanguage_ = kChineseSimplified;
}

// A number without an entry gives CN_s here, whereas GetString falls back to the EN column.
std::string LanguageManager::GetLanguageString() const {
  const SystemLanguage* language = Find(currentLanguage_);
  return std::string(language ? language->code : CN_s);
}

// The reference points into `row` and is good only as long as the row is. An empty cell comes back
// empty; there is no fallback to another column.
const std::string& LanguageManager::GetString(const Language_lauguage& row) const {
  const SystemLanguage* language = Find(currentLanguage_);
  for (auto& [code, column] : kColumns) {
    if (language && code == language->code) return row.*column;
  }
  return row.EN;
}

std::string LanguageManager::GetLanguageByTID(std::string_view tid, const std::vector<std::string>& arguments) const {
  auto& table = Tables().Language_lauguage();
  if (!table.Size()) return Texts::GetLanguageByTID(tid, arguments);
  const Language_lauguage* row = table.GetBeanById(tid);
  if (!row) return core::Reported("GetLanguageByTID", "TID:[{0}] is not invalid.", tid);
  constexpr const char* kReport = "LanguageManager.GetLanguageByTID";
  std::string text = GetString(*row);
  size_t number = 0;
  // Arguments are numbered from 1: with "%s1/%s2" and the arguments 3 and 7 the text becomes
  // "3/7". An argument whose placeholder is absent is reported and skipped, and the text is still
  // returned.
  for (const std::string& argument : arguments) {
    std::string placeholder = ::GetString("%s", ++number);
    if (ReplaceAll(text, placeholder, argument)) continue;
    const SystemLanguage* language = Find(currentLanguage_);
    std::string name = language ? std::string(language->name) : engine::ToText(currentLanguage_);
    SdkManager::Bugly_Report(kReport, ::GetString(name, " tid:", tid, " dont have ", placeholder));
  }
  // `number` is now the count of arguments, so after two of them a remaining "%s3" shows that the
  // caller passed too few. The placeholder stays visible in the text.
  if (text.find(::GetString("%s", number + 1)) != text.npos) {
    SdkManager::Bugly_Report(kReport, ::GetString(" tid:", tid, " need more args!!!!"));
  }
  // The table writes a line break as a backslash and an n. Replacing them after the arguments
  // converts those inside arguments too.
  ReplaceAll(text, "\\n", "\n");
  // Joining comes last because a letter's form depends on its neighbours, and these may come from
  // an argument.
  return IsArabic() ? engine::JoinLetters(text) : text;
}

// Takes the first entry with the code: "EN" gives 10, not Afrikaans with 0, and "CN_s" gives 6.
// Choosing the current language again still stores it and tells everyone.
void LanguageManager::ChangeLanguage(std::string_view code) {
  for (const SystemLanguage& language : kLanguages) {
    if (language.code != code) continue;
    currentLanguage_ = language.number;
    engine::Log(engine::LogKind::Info, "change language -> " + std::string(language.name));
    PlayerPrefsEncrypt::SetInt(kStored, language.number);
    // The new number is set before this call, so listeners that fetch texts already get the new
    // language.
    onChange();
    core::Ask<core::Screens>().SendNotification(NotifyConst::PUB_LANGUAGE_UPDATE);
    return;
  }
}

std::string LanguageManager::GetStageLayer(int layer) const {
  auto& chapters = Tables().Stage_Level_stagechapter();
  // Walks on until the running total of rooms reaches `layer`. With totals of 50 and 100 for two
  // chapters, 60 is beyond 50, so it lies in chapter 2 as room 60 - 50 = 10. The walk stops at the
  // last chapter, and the minimum below then holds the room at that chapter's size.
  int chapter = 1;
  while (chapter < chapters.GetMaxChapter() && layer > chapters.GetAllMaxLevel(chapter)) ++chapter;
  int before = chapters.GetAllMaxLevel(chapter - 1);
  return GetLanguageByTID("stagelist_stage_layer", chapter,
                          std::min(layer - before, chapters.GetCurrentMaxLevel(chapter)));
}

// The text id is made from `family` and the skill's SkillIcon, not from its own id, so skills with
// the same icon number share their texts.
std::string LanguageManager::SkillText(const char* family, int skillId) const {
  auto* skill = Tables().Skill_skill().GetBeanById(skillId);
  return skill ? GetLanguageByTID(::GetString(family, skill->SkillIcon)) : "";
}
std::string LanguageManager::GetSkillName(int skillId) const { return SkillText("技能名称", skillId); }
std::string LanguageManager::GetSkillContent(int skillId) const { return SkillText("技能描述", skillId); }

// Looks up the row itself because GetLanguageByTID would report a missing one, and here that is an
// ordinary case. The text therefore comes without placeholders filled or line breaks converted.
std::string LanguageManager::GetEquipSpecialInfo(int equipid) const {
  auto* row = Tables().Language_lauguage().GetBeanById(::GetString("装备特性描述", equipid));
  return row ? GetString(*row) : "";
}

std::string LanguageManager::GetRomanNumber(int value) {
  constexpr const char* kNumbers[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X", "XI", "XII"};
  return value >= 1 && value <= 12 ? kNumbers[value - 1] : "";
}
