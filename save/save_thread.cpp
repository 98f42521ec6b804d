#include "save/save_thread.h"

#include "core/error_reports.h"

namespace LocalSave {
namespace {

using std::chrono::milliseconds;

constexpr milliseconds kPause{2000}, kAfterRunChange{100};
constexpr EThreadWriteType kOrder[] = {EThreadWriteType::eBattle, EThreadWriteType::eEquip, EThreadWriteType::eLocal,
                                       EThreadWriteType::eNet};

}  // namespace

SaveThread::SaveThread()
    : shared_(std::make_shared<Shared>()), worker_("save", std::chrono::hours(1), [shared = shared_] {
        Work(*shared);
        return false;
      }) {}

SaveThread::~SaveThread() {
  Flush();
  {
    std::lock_guard lock(shared_->mutex);
    shared_->left = true;
  }
  if (!worker_.Join(kPause)) SdkManager::Bugly_Report("SaveThread", "the disk does not answer: left without saving");
}

void SaveThread::Work(Shared& shared) {
  std::unique_lock lock(shared.mutex);
  if (!shared.job) return;
  Job job = std::move(*shared.job);
  shared.job.reset();
  lock.unlock();

  bool written = false;
  try {
    written = FileUtils::Get().WriteXmlThread(job.name, job.text(), job.backup);
  } catch (const std::exception& error) {
    SdkManager::Bugly_Report("FileUtils.SerializeObject", job.name + ": " + error.what());
  }
  job = {};  // the copy ends here, not on the main thread

  lock.lock();
  shared.result = written;
  shared.changed.notify_all();
  if (shared.left) return;
  engine::MainQueue::Get().Post([] {
    if (Exists()) Get().Continue();
  });
}

void SaveThread::SetFile(EThreadWriteType kind, File file) { files_[int(kind)] = std::move(file); }

void SaveThread::DoThreadSave(EThreadWriteType kind) {
  marked_[int(kind)] = true;
  auto& queue = engine::MainQueue::Get();
  if (kind == EThreadWriteType::eBattle) {
    runTimer_.Cancel();
    runTimer_ = queue.After(kAfterRunChange, [this] {
      runDue_ = true;
      Continue();
    });
  } else if (!lookPlanned_) {
    lookPlanned_ = true;
    queue.After(kPause, [] {
      if (Exists()) Get().Look();
    });
  }
}

void SaveThread::Look() {
  lookPlanned_ = false;
  restDue_ = true;
  runDue_ |= failed_[int(EThreadWriteType::eBattle)];
  for (int i = 0; i < kKinds; ++i) marked_[i] |= std::exchange(failed_[i], false);
  Continue();
}

void SaveThread::Soon() {
  restDue_ = true;
  Continue();
}

void SaveThread::Continue() {
  {
    std::lock_guard lock(shared_->mutex);
    if (shared_->result) TakeResult(*std::exchange(shared_->result, {}));
  }
  if (!writing_ && !Start(false)) runDue_ = restDue_ = false;
}

bool SaveThread::Start(bool everything) {
  for (EThreadWriteType kind : kOrder) {
    File& file = files_[int(kind)];
    if (!marked_[int(kind)] || !file.copy) continue;
    if (!everything && !(kind == EThreadWriteType::eBattle ? runDue_ : restDue_)) continue;
    marked_[int(kind)] = false;
    writing_ = kind;
    Job job{kind, file.name(), file.copy(), file.backup};
    {
      std::lock_guard lock(shared_->mutex);
      shared_->job = std::move(job);
    }
    worker_.Wake();
    return true;
  }
  return false;
}

void SaveThread::TakeResult(bool written) {
  if (!writing_) return;
  int kind = int(*std::exchange(writing_, {}));
  if (files_[kind].written) files_[kind].written(written);
  if (written) return;
  failed_[kind] = true;
  if (lookPlanned_) return;
  lookPlanned_ = true;
  engine::MainQueue::Get().After(kPause, [] {
    if (Exists()) Get().Look();
  });
}

bool SaveThread::Flush(milliseconds limit) {
  auto end = std::chrono::steady_clock::now() + limit;
  runTimer_.Cancel();
  for (int i = 0; i < kKinds; ++i) marked_[i] |= std::exchange(failed_[i], false);
  do {
    std::unique_lock lock(shared_->mutex);
    if (!writing_) continue;
    if (!shared_->changed.wait_until(lock, end, [&] { return shared_->result.has_value(); })) return false;
    TakeResult(*std::exchange(shared_->result, {}));
  } while (writing_ || Start(true));
  return std::none_of(std::begin(failed_), std::end(failed_), [](bool failed) { return failed; });
}

}  // namespace LocalSave
