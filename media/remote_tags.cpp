/*
 * Keeps the tag of each data file as a text in the engine's settings, under the name from
 * GetTagName.
 */
#include "media/remote_tags.h"

#include "engine/settings.h"

std::string IAMazonS3Manager::GetLocalTag(std::string_view filename) {
  return engine::Settings::Get().GetText(GetTagName(filename));
}
void IAMazonS3Manager::SetLocalTag(std::string_view filename, std::string_view tag) {
  engine::Settings::Get().SetText(GetTagName(filename), tag);
}
