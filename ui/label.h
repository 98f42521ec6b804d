// A text of the language table, in whatever language the player has chosen:
//
//   <Label tid="popwindow_sure" size="38"/>
//   Text_Level->Set("levelup_info", level);     from code: placeholders %s1, %s2 … are filled
//
// SetText shows any other text, until the next Set.
#pragma once

#include "engine/ui/text.h"
#include "media/language_manager.h"

class Label : public engine::Text {
 public:
  std::string tid;

  template <class... Args>
  void Set(std::string_view id, const Args&... arguments) {
    SetArguments(id, {Vyx::Util::Utils::GetString(arguments)...});
  }
  void SetArguments(std::string_view id, std::vector<std::string> arguments);
  void SetText(std::string_view text) override;

  void Activated() override;
  void Deactivated() override;
  void Fields(engine::Fields& f) { engine::Text::Fields(f), f(FIELDS(tid)); }

 private:
  void Translate();
  std::vector<std::string> arguments_;
};
