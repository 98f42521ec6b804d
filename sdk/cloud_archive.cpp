/*
 * Carries the settings file to the publisher's archive and back. Upload flushes the settings,
 * leaves out the server's entries, compresses the rest and hands over the path of the result.
 * Download asks for an archive, unpacks it, puts its settings in place of the current ones and
 * then notifies the server. Work on files goes through Workshop, which runs it on another thread;
 * replacing the live settings waits until that work is done.
 */
#include "sdk/cloud_archive.h"

#include <chrono>
#include <future>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/routine.h"
#include "engine/settings.h"
#include "engine/xml.h"
#include "sdk/opt_json.h"
#include "sdk/pack_file.h"

using namespace engine;

namespace {

// These numbers reach the caller as "sdk_code". Success must stay 0, because the code below tests
// a fault as true or false.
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

// Folders of their own: what a pack brings cannot write over the game's files, nor over the copy of the old settings.
std::string Place(const char* name) { return Files::Get().Path("cloud_archive/") + name; }
std::string UnpackedPlace() { return Place("unpacked/"); }

// ReadFile and ReplaceFile return an error, which counts as true when something failed; hence the
// negations. True from here means copied.
bool Copy(const std::string& from, const std::string& to) {
  std::string bytes;
  return !ReadFile(from, bytes) && !ReplaceFile(to, bytes);
}

// How this game and its server recognise each other: nobody else's business, and no archive may change it.
bool OfServer(const XmlElement& entry) { return entry.Get("name").starts_with("server_"); }

std::optional<XmlElement> ReadSettings(const std::string& path) {
  std::string text;
  if (ReadFile(path, text)) return {};
  return ParseXml(text);
}
// Used in both directions, so entries beginning with "server_" neither leave with an upload nor
// come in with a download. Fails when the source cannot be read or parsed.
bool CopyForArchive(const std::string& from, const std::string& to) {
  auto settings = ReadSettings(from);
  if (!settings) return false;
  std::erase_if(settings->children, OfServer);
  return !ReplaceFile(to, WriteXml(*settings));
}

// Files are packed and unpacked beside the main thread, one archive at a time.
struct Workshop : CInstance<Workshop> {
  bool busy = false;

  // Waits for its turn, runs `work` on another thread and hands the result to `then` from the
  // routine. `busy` is cleared before `then` is called, so `then` may queue further work.
  template <class Result>
  void Do(Component& owner, std::function<Result()> work, std::function<void(Result)> then) {
    // Shared, because a future cannot be copied while the steps of the routine all need the same
    // one. The launch policy matters too: a deferred task would never report ready, and the
    // routine would wait forever.
    auto done = std::make_shared<std::future<Result>>();
    Routine::Start(owner)
        .Until([this] { return !busy; })
        .Call([this, done, work = std::move(work)] { busy = true, *done = std::async(std::launch::async, work); })
        .Until([done] { return done->wait_for(std::chrono::seconds(0)) == std::future_status::ready; })
        .Call([this, done, then = std::move(then)] { busy = false, then(done->get()); });
  }
};

struct Unpacked {
  Fault fault = kNone;
  std::string settings;  // the file
};
// Runs on the worker thread and leaves the live settings alone. The first file in the pack is the
// settings, which are stripped into a file of their own; what follows is copied to `binFilePath`.
// The first step that fails decides the fault.
Unpacked Unpack(const std::string& archive, const std::string& binFilePath) {
  std::string pack = UnpackedPlace() + "playerprefs_decompress";
  if (MakeFolders(UnpackedPlace())) return {kFiles, {}};
  if (!CompressFileUtil::DecompressFileLZMA(archive, pack)) return {kDamaged, {}};
  bool listed = false;
  auto files = QUtil::unZipFile(pack, listed);
  if (!files) return {kNoPack, {}};
  std::string settings = Place("playerprefs_taken");
  if (!CopyForArchive(files->front().path, settings)) return {kNoSettings, {}};
  for (size_t i = 1; i < files->size(); ++i) {
    if (!Copy((*files)[i].path, binFilePath)) return {kFiles, {}};
  }
  return {kNone, settings};
}

// Replaces the live settings by the archived ones but keeps this installation's own server
// entries. A copy is made first, and without a readable copy nothing is deleted.
Fault TakeOver(const std::string& archived) {
  Settings& settings = Settings::Get();
  std::string backup = Place("playerprefs_archiveBac");
  // Flushed first, so that the file being copied holds the latest values.
  if (settings.Flush() || !Copy(settings.Path(), backup)) return kFiles;
  auto own = ReadSettings(backup);
  if (!own) return kFiles;
  settings.DeleteAll();
  if (settings.Import(archived)) {
    // The archived file was stripped of these entries and DeleteAll removed the current ones, so
    // they are put back from the copy.
    for (const XmlElement& entry : own->children) {
      if (OfServer(entry)) settings.SetText(entry.Get("name"), entry.Get("value"));
    }
    return kNone;
  }
  // The old settings are already deleted by now; the whole copy is read back, and the caller still
  // hears a fault.
  settings.Import(backup);
  return kFiles;
}

}  // namespace

void CloudArchive::Upload(int vipLevel, sdk::Answer callback) {
  // `packed` must name the same file that `pack` writes below. The publisher is looked up again
  // inside, since the packing takes time and it may be gone by then.
  auto send = [vipLevel, packed = Place("playerprefs_back"), callback = std::move(callback)](bool good) {
    auto* publisher = QTessmar::Instance();
    if (good && publisher) return publisher->Call("dealUploadGameArchive", {packed, vipLevel}, callback);
    Log(LogKind::Info, "tmpPath empty");
    callback("");
  };
  auto* publisher = QTessmar::Instance();
  // An empty archive path counts as having nowhere to store, and so ends in the answer "".
  bool stored = publisher && !QSDKControl::getTess().Ask<std::string>("getGameArchivePath").empty();
  if (!stored || Settings::Get().Flush()) return send(false);
  auto pack = [from = Settings::Get().Path(), own = Place("playerprefs_own"), to = Place("playerprefs_back")] {
    return !MakeFolders(Place("")) && CopyForArchive(from, own) && CompressFileUtil::CompressFileLZMA(own, to);
  };
  Workshop::Instance().Do<bool>(*publisher, std::move(pack), std::move(send));
}

void CloudArchive::Download(std::string_view key, const std::string& binFilePath, QTessmar::Result callback) {
  auto* publisher = QTessmar::Instance();
  if (!publisher) return callback(false, "");
  auto taken = [binFilePath, callback = std::move(callback)](const std::string& text) {
    Json answer = sdk::ParseObject(text);
    std::string path = sdk::optString(answer, "path"), kept = sdk::optString(answer, "key");
    // Adds the code to the publisher's own members only on a fault: a damaged archive gives false
    // and "sdk_code" -102, while success passes the members on unchanged.
    auto tell = [callback, members = answer.Members()](Fault fault) mutable {
      if (fault) members.emplace_back("sdk_code", int(fault));
      callback(!fault, WriteJson(members));
    };
    auto* publisher = QTessmar::Instance();
    if (!answer.IsObject() || !publisher) return tell(kNoAnswer);
    // The path is looked at first, so an answer lacking both gives -100 and not -101.
    if (path.empty() || kept.empty()) return tell(path.empty() ? kNoPath : kNoKey);
    Workshop::Instance().Do<Unpacked>(
        *publisher, [path, binFilePath] { return Unpack(path, binFilePath); },
        [kept, tell](const Unpacked& unpacked) mutable {
          // TakeOver is reached only after a complete unpacking, so a bad archive leaves the
          // current settings as they were.
          Fault fault = unpacked.fault ? unpacked.fault : TakeOver(unpacked.settings);
          auto* publisher = QTessmar::Instance();
          if (fault || !publisher) return tell(fault);
          publisher->Call("NotifyArchiveToServer", {kept}, [tell](const std::string& heard) mutable {
            // Either a bare "1" or an object with status 1 counts as told. With kNotTold the
            // caller hears false although the settings have already been replaced.
            tell(heard == "1" || sdk::optInt(sdk::ParseObject(heard), "status") == 1 ? kNone : kNotTold);
          });
        });
  };
  publisher->Call("downloadGameArchiveFile", {std::string(key)}, std::move(taken));
}
