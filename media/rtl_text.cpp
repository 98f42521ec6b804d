/*
 * Shows a text at once as it came and, where needed, replaces it with lines in display order. That
 * second step can wait for the next frame, with the text transparent until then; Finish ends the
 * wait, whether the routine or Deactivated calls it first.
 */
#include "media/rtl_text.h"

#include "engine/routine.h"
#include "engine/text/right_to_left.h"
#include "media/language_manager.h"

void RtlText::Created() {
  Text::Created();
  if (multiLanguageFontSupport) sourceText_ = GetText();
}

void RtlText::SetText(std::string_view text) { Set(text, LanguageManager::Get().IsArabic()); }
void RtlText::SetTextByTextChar(std::string_view message) { Set(message, !engine::IsRightToLeft(message)); }

void RtlText::Set(std::string_view text, bool asItIs) {
  if (text == sourceText_ && !text.empty()) return;
  sourceText_ = text;
  Show(text, false);
  if (asItIs || text.empty()) return;
  if (!setTextDeferred || !Active()) return ShowInLines();
  // One routine is enough: Finish reads sourceText_, which already holds the newest text.
  if (std::exchange(waits_, true)) return;
  SetDrawnAlpha(0);
  engine::Routine::Start(*this).NextFrame().Call({this, &RtlText::Finish});
}

void RtlText::Finish() {
  if (!std::exchange(waits_, false)) return;
  SetDrawnAlpha(1);
  // SetBaseText may have shown something else meanwhile, and that must stay.
  if (GetText() == sourceText_) ShowInLines();
}

void RtlText::Show(std::string_view text, bool displayOrder) {
  SetDisplayOrder(displayOrder);
  Text::SetText(text);
}

void RtlText::ShowInLines() {
  Show(engine::ToDisplayOrder(engine::BreakLines(sourceText_, Letters().lineStarts)), true);
}
