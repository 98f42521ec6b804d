/*
 * Stores texts in the settings with key and value both scrambled, and since saving and reading
 * build the key through Stored, they meet at the same entry.
 */
#include "sdk/player_utils.h"

#include "engine/device.h"
#include "engine/settings.h"
#include "sdk/scramble.h"

using engine::ParseNumber, engine::Settings;

namespace QPlayerUtils {

static std::string Stored(std::string_view key) { return sdk::Encode(GetKey(key)); }

std::string imei() {
  std::string known = Settings::Get().GetText("imei");
  // The id is kept from its first use because it is part of each key: with another id, earlier
  // entries would not be found.
  if (known.empty()) Settings::Get().SetText("imei", known = engine::Device::Get().Id());
  return known;
}
std::string GetKey(std::string_view key) { return std::string(key) + imei(); }

bool HasKey(std::string_view key) { return Settings::Get().Has(Stored(key)); }
std::string GetString(std::string_view key, std::string_view fallback) {
  std::string stored = Stored(key);
  // The fallback comes back as it is, without decoding.
  return Settings::Get().Has(stored) ? sdk::Decode(Settings::Get().GetText(stored)) : std::string(fallback);
}
int GetInt(std::string_view key, int fallback) { return ParseNumber(GetString(key), fallback); }
float GetFloat(std::string_view key, float fallback) { return ParseNumber(GetString(key), fallback); }

void Save(std::string_view key, std::string_view text) { Settings::Get().SetText(Stored(key), sdk::Encode(text)); }

}  // namespace QPlayerUtils
