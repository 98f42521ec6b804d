// A text of the interface whose lines are brought into display order one by one: for long descriptions that may hold
// Arabic in any language. In Arabic itself texts come ready from the language table and are shown as they are.
#pragma once

#include "engine/ui/text.h"

class RtlText : public engine::Text {
 public:
  bool multiLanguageFontSupport = false;  // the template's own text counts as set already
  bool setTextDeferred = true;            // lines are laid out in the next frame, when everything around has its size

  void SetText(std::string_view text) override;
  // The text itself decides, not the language.
  void SetTextByTextChar(std::string_view message);
  // What is shown, written as it is.
  const std::string& BaseText() const { return GetText(); }
  void SetBaseText(std::string_view text) { Show(text, false); }

  const std::string& SourceText() const { return sourceText_; }  // as it was last set
  int VisibleLines() { return int(Letters().lineStarts.size()); }

  void Created() override;
  void Deactivated() override { Finish(); }
  void Fields(engine::Fields& f) { engine::Text::Fields(f), f(FIELDS(multiLanguageFontSupport, setTextDeferred)); }

 private:
  void Set(std::string_view text, bool asItIs);
  void Show(std::string_view text, bool displayOrder);
  void ShowInLines();
  void Finish();  // what was put off to the next frame

  std::string sourceText_;
  bool waits_ = false;  // unseen, until its lines are laid out
};
