#include "sdk/cloud_archive.h"

#include "engine/files.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "engine/xml.h"
#include "sdk/opt_json.h"
#include "sdk/pack_file.h"

using namespace engine;

namespace {

enum Fault {
  kNone = 0,
  kNoPath = -100,
  kNoKey = -101,
  kDamaged = -102,
  kNoPack = -103,
  kNoSettings = -104,
  kNoAnswer = -105,
  kFiles = -106,
  kNotTold = -107
};

// A folder of its own: what a pack brings cannot write over the game's files.
std::string Place(const char* name) { return Files::Get().Path("cloud_archive/") + name; }

bool Copy(const std::string& from, const std::string& to) {
  std::string bytes;
  return !ReadFile(from, bytes) && !ReplaceFile(to, bytes);
}

Fault TakeOver(const std::string& archive, const std::string& binFilePath) {
  std::string pack = Place("playerprefs_decompress"), backup = Place("playerprefs_archiveBac"), text;
  if (MakeFolders(Place(""))) return kFiles;
  if (!CompressFileUtil::DecompressFileLZMA(archive, pack)) return kDamaged;
  bool listed = false;
  auto files = QUtil::unZipFile(pack, listed);
  if (!files) return kNoPack;
  Settings& settings = Settings::Get();
  if (ReadFile(files->front().path, text) || !ParseXml(text)) return kNoSettings;
  if (settings.Flush() || !Copy(settings.Path(), backup)) return kFiles;
  for (size_t i = 1; i < files->size(); ++i) {
    if (!Copy((*files)[i].path, binFilePath)) return kFiles;
  }
  settings.DeleteAll();
  if (settings.Import(files->front().path)) return kNone;
  settings.Import(backup);
  return kFiles;
}

}  // namespace

void CloudArchive::Upload(int vipLevel, sdk::Answer callback) {
  auto* publisher = QTessmar::Instance();
  std::string packed = Place("playerprefs_back");
  Settings& settings = Settings::Get();
  if (!publisher || QSDKControl::getTess().Ask<std::string>("getGameArchivePath").empty() || settings.Flush() ||
      MakeFolders(Place("")) || !CompressFileUtil::CompressFileLZMA(settings.Path(), packed)) {
    Log(LogKind::Info, "tmpPath empty");
    return callback("");
  }
  publisher->Call("dealUploadGameArchive", {packed, vipLevel}, std::move(callback));
}

void CloudArchive::Download(std::string_view key, const std::string& binFilePath, QTessmar::Result callback) {
  auto* publisher = QTessmar::Instance();
  if (!publisher) return callback(false, "");
  auto taken = [binFilePath, callback = std::move(callback)](const std::string& text) {
    Json answer = sdk::ParseObject(text);
    std::string path = sdk::optString(answer, "path"), kept = sdk::optString(answer, "key");
    Fault fault = !answer.IsObject() ? kNoAnswer
                  : path.empty()     ? kNoPath
                  : kept.empty()     ? kNoKey
                                     : TakeOver(path, binFilePath);
    auto tell = [callback, members = answer.Members()](Fault fault) mutable {
      if (fault) members.emplace_back("sdk_code", int(fault));
      callback(!fault, WriteJson(members));
    };
    auto* publisher = QTessmar::Instance();
    if (fault || !publisher) return tell(fault);
    publisher->Call("NotifyArchiveToServer", {kept}, [tell](const std::string& heard) mutable {
      tell(heard == "1" || sdk::optInt(sdk::ParseObject(heard), "status") == 1 ? kNone : kNotTold);
    });
  };
  publisher->Call("downloadGameArchiveFile", {std::string(key)}, std::move(taken));
}
