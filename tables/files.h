// Where the tables come from. The game reads its packed content, tests and tools what they have made themselves.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace TableTool {

struct TableFiles {
  // A file that came with the game, without extension: "ExcelData/Exp_exp", "JsonCfg/Equip_equip".
  std::function<std::optional<std::string>(const std::string& path)> builtIn;
  // What lies in its place now, which may be a download in the clear. Unset: the same.
  std::function<std::optional<std::string>(const std::string& path)> current;
  // A newer copy, deciphered: folder "data/excel", name "Exp_exp.bytes". Unset: there never is one.
  std::function<std::optional<std::string>(const std::string& folder, const std::string& name)> downloaded;
  // Called when there was no usable newer copy, so that it is fetched again: "data/excel/Exp_exp.bytes".
  std::function<void(const std::string& path)> forgetDownload;

  static TableFiles Packed();  // from the packed content
  static TableFiles InMemory(std::map<std::string, std::string> files);
};

}  // namespace TableTool
