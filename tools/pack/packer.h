// Turns the texts of content/ into what engine::Resources reads: files in one folder, and an index of the assets in
// them.
//
// Work is cut into jobs. A job reads some sources and answers the assets that it makes of them; its packed file holds
// them one behind the other. A job whose sources have not changed since the last time is not run again, nor a slow
// one that another work tree has run (cache.h).
#pragma once

#include <atomic>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/xml.h"
#include "tools/pack/cache.h"

namespace pack {

struct Made {
  std::string path, extension;
  std::string bytes;
  int line = 1;        // where in its source it begins
  std::string source;  // none: the job's first
};

struct Fault {
  std::string source;
  int line;
  std::string text;
};

// What a running job sees of the packer.
class Job {
 public:
  std::vector<std::string> sources;  // relative to the content folder
  std::vector<std::string> texts;    // what they hold, or the one piece of the first that this job is about
  int firstLine = 1;                 // where that piece begins
  std::vector<Made> made;
  std::vector<Fault> faults;
  std::string name;
  std::string folder;   // of the content
  std::string scratch;  // beginning of the names of files that the job may make and must delete

  // One of the sources as XML; none, and a fault, when it is broken.
  std::optional<engine::XmlElement> ReadXml(size_t source = 0);
  void Fail(int line, std::string text, size_t source = 0) {
    faults.push_back({sources[source], line + firstLine - 1, std::move(text)});
  }
};

// A kind of job: its version goes up when it makes something else of the same sources.
struct Recipe {
  enum Kind {
    Quick,
    Slow,         // what it makes is kept for other work trees
    FollowsCode,  // runs again whenever the packer has been built anew
  };
  const char* name;
  int version;
  void (*run)(Job&);
  Kind kind = Quick;
};

class Packer {
 public:
  Packer(std::string content, std::string packed, std::string cache = {});

  // `name` is unique among all jobs, and the name of the packed file. Sources are relative to the content folder.
  void Add(const Recipe& recipe, const std::string& name, std::vector<std::string> sources);
  // A job about one piece of a source, which begins at a line.
  void Add(const Recipe& recipe, const std::string& name, const std::string& source, int line, std::string piece);
  // Runs what is due and writes the index. The faults of all jobs, none when all went well.
  std::vector<Fault> Run();
  int JobsRun() const { return jobsRun_; }

 private:
  struct Task {
    const Recipe* recipe;
    std::string name;
    Job job;
    std::string lines;  // of the index
    std::string stamp;
  };
  std::vector<Task*> FindDue();
  void RunTask(Task& task);
  void RunAll(std::vector<Task*> due);  // on all cores
  std::vector<Fault> WriteIndex();
  std::string content_, packed_;
  Cache cache_;
  std::string build_;  // changes with the packer itself
  std::vector<Task> tasks_;
  std::atomic<int> jobsRun_ = 0;
};

// Finds every source below the content folder and adds its job.
void AddAll(Packer& packer, const std::string& content);

// The kinds.
void PackCollection(Job& job);  // an XML file that lists named things
void PackText(Job& job);        // a file that is used as it is
void PackMap(Job& job);         // a room in cells; checked, then as it is
void PackRooms(Job& job);       // drawings of rooms, and the tables that they name
void PackAtlas(Job& job);       // SVG pictures of one folder: an atlas with a sprite of each
void PackPicture(Job& job);     // an SVG picture that is a texture of its own
void PackTables(Job& job);      // all designers' tables and texts at once
void PackFont(Job& job);        // a file with the name of one of the system's fonts
void PackSound(Job& job);       // a <sound> element
void PackTune(Job& job);        // a <tune> element
void PackVideo(Job& job);       // a list of pictures with times and a sound
void PackCampaigns(Job& job);   // what the explore page gives; checked, then as it is
void AddCampaigns(Packer& packer, const std::string& content, const std::string& file);
void AddVideo(Packer& packer, const std::string& content, const std::string& file);

// Runs another program; what it writes to its error output, or none when it went well.
std::string RunTool(const Job& job, const std::string& command);
std::string Quoted(const std::string& argument);
// The job's sound, from what the sound program shall read.
void MakeOgg(Job& job, const std::string& name, const std::string& inputs, const std::string& effects);

// Where the assets made of a source lie: "maps/A/b.tmx" is "Game/Map/Tiled/A/b".
std::string AssetPath(std::string_view source);

}  // namespace pack
