/*
 * Decides which jobs must run, runs them on several threads and joins what they made into one
 * index. Run holds a lock on the packed folder while FindDue stamps the tasks, RunAll works off
 * those that are due, and WriteIndex gathers the results. The steps meet in the tasks: an
 * unchanged one gets its lines from the state file, another from its recipe or the cache.
 * WriteIndex needs the lines of all tasks, so it comes after the threads have been joined. A job
 * with faults is left out of the state and is therefore due again next time.
 */
#include "tools/pack/packer.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <map>
#include <set>
#include <thread>

#include "engine/files.h"
#include "engine/packed_index.h"
#include "engine/parts.h"

namespace pack {
namespace {

// ReadFile answers true when it fails. A missing file reads as an empty one, so without a state
// file every job is due.
std::string ReadOr(const std::string& path) {
  std::string bytes;
  if (engine::ReadFile(path, bytes)) bytes.clear();
  return bytes;
}

// What the last run left: for each job its stamp and its lines of the index.
std::map<std::string, std::pair<std::string, std::string>> ReadState(const std::string& text) {
  // A line that begins with a tab belongs to the job named above it; such lines before the first
  // job are dropped. The pointer to that job stays good while the map grows, as std::map does not
  // move its entries.
  std::map<std::string, std::pair<std::string, std::string>> state;
  std::pair<std::string, std::string>* job = nullptr;
  for (std::string_view rest = text; !rest.empty();) {
    std::string_view line = engine::TakePart(rest, '\n');
    if (line.starts_with('\t')) {
      if (job) job->second.append(line.substr(1)).append("\n");
      continue;
    }
    job = &state[std::string(engine::TakePart(line, '\t'))];
    job->first = line;
  }
  return state;
}

}  // namespace

// For the shell: a quote inside ends the quoted text, stands escaped, and begins it anew, so that
// it's becomes 'it'\''s'.
std::string Quoted(const std::string& argument) {
  std::string quoted = "'";
  for (char c : argument) quoted += c == '\'' ? "'\\''" : std::string(1, c);
  return quoted + "'";
}

// The program is stopped after 120 seconds, which counts as failure. Whatever it complained of is
// dropped when it ends with 0; if it failed silently, the command itself is the answer, so that a
// failure is never empty.
std::string RunTool(const Job& job, const std::string& command) {
  std::string complaints = job.scratch + ".errors";
  int result = std::system(("timeout 120 " + command + " 2>" + Quoted(complaints)).c_str());
  std::string text = ReadOr(complaints);
  (void)engine::DeleteFile(complaints);
  if (result == 0) return {};
  return text.empty() ? command + " failed" : text;
}

std::optional<engine::XmlElement> Job::ReadXml(size_t source) {
  std::string fault;
  int line = 1;
  auto root = engine::ParseXml(texts[source], &fault, &line);
  if (!root) Fail(line, fault, source);
  return root;
}

Packer::Packer(std::string content, std::string packed, std::string cache)
    : content_(std::move(content)), packed_(std::move(packed)), cache_(std::move(cache)) {
  std::error_code fault;
  auto built = std::filesystem::last_write_time("/proc/self/exe", fault);
  build_ = std::to_string(built.time_since_epoch().count());
}

// The texts stay empty here, which tells FindDue to read the sources whole. The recipe is kept by
// its address and must outlive the packer.
void Packer::Add(const Recipe& recipe, const std::string& name, std::vector<std::string> sources) {
  Task task{&recipe, name, {}, {}, {}};
  task.job.sources = std::move(sources);
  task.job.name = name;
  task.job.folder = content_;
  tasks_.push_back(std::move(task));
}

void Packer::Add(const Recipe& recipe, const std::string& name, const std::string& source, int line,
                 std::string piece) {
  Add(recipe, name, {source});
  // Even an empty piece is one text, so FindDue does not take this for a job about the whole file.
  tasks_.back().job.texts = {std::move(piece)};
  tasks_.back().job.firstLine = line;
}

void Packer::RunTask(Task& task) {
  Job& job = task.job;
  const std::string& file = task.name;
  std::string scratch = file, bytes;
  // "maps/A/b" becomes "~maps.A.b", so scratch files lie directly in the packed folder and need no
  // folders of their own.
  std::replace(scratch.begin(), scratch.end(), '/', '.');
  job.scratch = packed_ + "/~" + scratch;
  bool slow = task.recipe->kind == Recipe::Slow;
  auto known = slow ? cache_.Find(file, task.stamp) : std::nullopt;
  if (known) {
    task.lines = known->lines;
    bytes = known->bytes;
  } else {
    ++jobsRun_;
    try {
      task.recipe->run(job);
    } catch (const std::exception& error) {
      // An exception that left a thread would end the whole program; as a fault it concerns this
      // job alone.
      job.Fail(1, error.what());
    }
  }
  // Each asset begins where the bytes so far end: sizes of 100 and 50 give the offsets 0 and 100.
  // After a find in the cache nothing has been made, and the lines stay as they were found.
  for (const Made& made : job.made) {
    const std::string& source = made.source.empty() ? job.sources.front() : made.source;
    task.lines += made.path + "\t" + made.extension + "\t" + file + "\t" + std::to_string(bytes.size()) + "\t" +
                  std::to_string(made.bytes.size()) + "\t" + std::to_string(made.line) + "\tcontent/" + source + "\n";
    bytes += made.bytes;
  }
  // An entry has no place for faults, so a job with any is not kept: another work tree would find
  // it and hear nothing of them.
  if (slow && !known && job.faults.empty()) cache_.Keep(file, task.stamp, {task.lines, bytes});
  std::string path = packed_ + "/" + file;
  if (engine::MakeFolders(path.substr(0, path.rfind('/'))) || engine::WriteFile(path, bytes))
    job.Fail(1, "cannot write " + path);
}

// Two packers at work in one folder would take away each other's files: the second waits, and finds all done.
class OnlyOne {
 public:
  // flock waits until the other packer lets go. O_CLOEXEC keeps the descriptor from programs that
  // jobs start, which could otherwise hold the lock after this one has ended. If the file cannot
  // be opened, work goes on without a lock.
  explicit OnlyOne(const std::string& folder)
      : file_(open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
    if (file_ >= 0) flock(file_, LOCK_EX);
  }
  ~OnlyOne() {
    if (file_ >= 0) close(file_);
  }
  OnlyOne(const OnlyOne&) = delete;

 private:
  int file_;
};

std::vector<Fault> Packer::Run() {
  if (engine::MakeFolders(packed_)) return {{packed_, 1, "this folder cannot be made"}};
  // Taken before FindDue reads the state, and held until the index and the state are written.
  OnlyOne here(packed_);
  jobsRun_ = 0;
  RunAll(FindDue());
  cache_.Tidy();
  return WriteIndex();
}

// Those whose sources or recipes have changed. What nothing makes any more goes.
std::vector<Packer::Task*> Packer::FindDue() {
  auto before = ReadState(ReadOr(packed_ + "/state"));
  std::vector<Task*> due;
  for (Task& task : tasks_) {
    uint64_t hash = Hash(task.recipe->name + (task.recipe->kind == Recipe::FollowsCode ? build_ : ""));
    // Asked before the loop, which itself fills the texts.
    bool whole = task.job.texts.empty();
    for (const std::string& source : task.job.sources) {
      if (whole) task.job.texts.push_back(ReadOr(content_ + "/" + source));
      // Names are hashed too, so a source that is added, dropped or renamed makes the job due even
      // if the texts are the same.
      hash = Hash(source, hash);
    }
    for (const std::string& text : task.job.texts) hash = Hash(text, hash);
    task.stamp = std::to_string(task.recipe->version) + " " + std::to_string(hash);
    auto old = before.find(task.name);
    if (old != before.end() && old->second.first == task.stamp) {
      task.lines = old->second.second;
    } else {
      due.push_back(&task);
    }
  }
  for (auto& [name, old] : before) {
    bool made = std::any_of(tasks_.begin(), tasks_.end(), [&](const Task& task) { return task.name == name; });
    if (!made) (void)engine::DeleteFile(packed_ + "/" + name);
  }
  return due;
}

void Packer::RunAll(std::vector<Task*> due) {
  // Films first: one takes as long as all the rest.
  std::ranges::stable_partition(due, [](const Task* task) { return task->recipe->run == PackVideo; });
  std::atomic<size_t> next = 0;
  auto work = [&] {
    // Each thread draws the next number until none is left, so no task is run twice and a long one
    // holds up only its own thread.
    for (size_t i; (i = next++) < due.size();) RunTask(*due[i]);
  };
  std::vector<std::thread> others;
  // Counts from 1 because the calling thread works too: 8 cores and 3 tasks start 2 threads. Where
  // the number of cores is unknown it is 0, and the calling thread does everything.
  for (size_t i = 1; i < std::min<size_t>(std::thread::hardware_concurrency(), due.size()); ++i) {
    others.emplace_back(work);
  }
  work();
  for (std::thread& other : others) other.join();
}

std::vector<Fault> Packer::WriteIndex() {
  std::vector<Fault> faults;
  std::string state, index;
  std::map<std::string, std::string> owners;  // two assets of one kind may not share a path
  for (Task& task : tasks_) {
    faults.insert(faults.end(), task.job.faults.begin(), task.job.faults.end());
    if (task.job.faults.empty()) state += task.name + "\t" + task.stamp + "\n";
    for (std::string_view rest = task.lines; !rest.empty();) {
      std::string line(engine::TakePart(rest, '\n'));
      if (task.job.faults.empty()) state += "\t" + line + "\n";
      // Path and extension, up to the second tab, in small letters: paths that differ only in case
      // collide. Lines of unchanged jobs are compared as well, so a clash is reported on each run
      // until it is gone.
      std::string key = line.substr(0, line.find('\t', line.find('\t') + 1));
      std::transform(key.begin(), key.end(), key.begin(), [](char c) { return char(std::tolower(c)); });
      auto [owner, isNew] = owners.emplace(key, task.name);
      if (!isNew && !key.ends_with("\tclass")) {
        // Read from the end: the source stands behind the last tab, its line number in the field
        // before. The 8 skips "content/", and stoi stops at the tab.
        size_t source = line.rfind('\t') + 1, number = line.rfind('\t', source - 2) + 1;
        faults.push_back({line.substr(source + 8), std::stoi(line.substr(number)),
                          "\"" + line.substr(0, line.find('\t')) + "\" is also made by " + owner->second});
      }
      index += line + "\n";
    }
  }
  index += engine::kIndexEnd;
  // Written only when something changed, so that nothing that depends on it is made again.
  if (index != ReadOr(packed_ + "/index") && engine::WriteFile(packed_ + "/index", index)) {
    faults.push_back({packed_, 1, "the index cannot be written"});
  }
  if (engine::WriteFile(packed_ + "/state", state)) faults.push_back({packed_, 1, "the state cannot be written"});
  return faults;
}

}  // namespace pack
