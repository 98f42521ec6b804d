/*
 * Collects marks on save files and writes all marked ones together once a deadline has passed.
 * DoThreadSave and Soon set deadlines; Step, called between frames, first takes the result of the
 * running write and then starts the next, so there is one write at a time. Flush drives the same
 * Start and Finish in a loop, but waits.
 */
#include "save/save_thread.h"

#include "core/error_reports.h"
#include "engine/clock.h"

namespace LocalSave {
namespace {

using std::chrono::milliseconds;

constexpr double kPause = 2, kAfterRunChange = 0.1, kSoon = 0.05;  // seconds
// Start walks this list, so a kind missing here would never be copied.
constexpr EThreadWriteType kOrder[] = {EThreadWriteType::eBattle, EThreadWriteType::eEquip, EThreadWriteType::eLocal,
                                       EThreadWriteType::eLeft, EThreadWriteType::eNet};

double Now() { return engine::Clock::Get().RealTime(); }

}  // namespace

SaveThread::SaveThread() { engine::MainQueue::Get().betweenFrames.Add({this, &SaveThread::Step}); }

SaveThread::~SaveThread() {
  Flush();
  if (Writing()) SdkManager::Bugly_Report("SaveThread", "the disk does not answer: left without saving");
  engine::MainQueue::Get().betweenFrames.Remove({this, &SaveThread::Step});
}

void SaveThread::SetFile(EThreadWriteType kind, File file) { files_[int(kind)] = std::move(file); }

void SaveThread::DoThreadSave(EThreadWriteType kind) {
  marked_[int(kind)] = true;
  double now = Now();
  // Each battle change pushes this deadline back, while due_ only ever moves closer. Changes at
  // 10.00 and 10.08 put runDue_ at 10.10, then 10.18, but due_ stays at 12.00, so steady changes
  // cannot hold off the write for good.
  if (kind == EThreadWriteType::eBattle) runDue_ = now + kAfterRunChange;
  due_ = std::min(due_, now + kPause);
}

void SaveThread::Soon() { due_ = std::min(due_, Now() + kSoon); }

void SaveThread::Step() {
  if (Writing() && !Finish({})) return;
  if (std::min(runDue_, due_) <= Now()) Start();
}

bool SaveThread::Marked() const {
  for (int i = 0; i < kKinds; ++i) {
    if (marked_[i] && files_[i].copy) return true;
  }
  return false;
}

bool SaveThread::Start() {
  // Cleared before the callbacks run, so that a mark made by one of them gets its own deadline.
  runDue_ = due_ = kNever;
  FileUtils& utils = FileUtils::Get();
  std::vector<FileUtils::NewFile> files;
  names_.clear();
  for (EThreadWriteType kind : kOrder) {
    File& file = files_[int(kind)];
    if (!marked_[int(kind)] || !file.copy) continue;
    marked_[int(kind)] = false;  // its name may mark it again
    std::string name = file.name();
    Text text = utils.MayWrite(name) ? file.copy() : nullptr;
    if (!text) continue;
    writing_[int(kind)] = true;
    names_.push_back(name);
    files.push_back({std::move(name), std::move(text), file.backup});
  }
  if (files.empty()) return false;
  writer_.Start(utils.Writer(files));
  return true;
}

bool SaveThread::Finish(milliseconds limit) {
  auto error = writer_.Take(limit);
  if (!error) return false;
  // The first failure may be a folder that has vanished and is there again, and everything belongs into it.
  bool vanished = *error == std::errc::no_such_file_or_directory;
  // A first failure is not passed on yet: it is retried at once, later ones after 2 s.
  if (!*error || failures_ > 0) FileUtils::Get().Written(names_, *error);
  failures_ = *error ? failures_ + 1 : 0;
  if (*error) due_ = std::min(due_, Now() + (failures_ == 1 ? 0 : kPause));
  for (int i = 0; i < kKinds; ++i) {
    bool written = std::exchange(writing_[i], false);
    // Or-ed in, so that marks made during the write survive a success.
    marked_[i] |= *error && (written || vanished);
    if (written && files_[i].written) files_[i].written(!*error);
  }
  return true;
}

bool SaveThread::Flush(milliseconds limit) {
  auto end = std::chrono::steady_clock::now() + limit;
  // Starting from zero allows two failed attempts before the loop gives up.
  failures_ = 0;
  while (Writing() || (failures_ < 2 && Marked() && Start())) {
    // Rounded up and never negative: even with no time left, a finished result is still taken.
    auto left = std::chrono::ceil<milliseconds>(end - std::chrono::steady_clock::now());
    if (!Finish(std::max(left, milliseconds()))) return false;
  }
  return !failures_ && !Marked() && FileUtils::Get().GetTrouble() == FileUtils::Trouble::None;
}

}  // namespace LocalSave
