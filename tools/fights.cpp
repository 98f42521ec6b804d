// Films of real fights, with their sound: fights PACKED OUT.png HERO...
// Each hero has a row, played by the test player. It is named by what it owns, and by chapter and room:
//   fights build/release/content out.png 1000015+1000038@4.12 1003+1010201 1060101
// Skills have their own ids, 1010201 and 1060101 are a weapon and a pet that it wears, 1003 is another hero, 0 nothing;
// -1005 is the super skill that it has chosen.
//   FROM=4 EVERY=3 FRAMES=6 fights ...    from the fourth second of the fight on, six pictures, every third frame
//   CLOSE=240x300                         as large as in the game, so much round the hero
//   WHEN=kill                             begins two pictures before somebody dies, and shows that one
//   WHEN=last                             the last one of the room; hurt: before the hero is; level, heal, door: what
//                                         they say; super: its super skill
//   HEALTH=30 HERO=0.4                    monsters have so many times their hit points; the hero has this part
//   WORN=150                              the level of what it wears, as in chapter 6: a hero of 80 by 4, of 110 by 5
//   ENERGY=1 HERO=0.4                     it may change its form, and does
//   SOUND=20                              also leaves twenty seconds of what is heard, from the fight's begin on, as
//                                         OUT.png.1.wav and so on, and says what sounds; MUSIC=0, EFFECTS=0: without
//                                         them
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/audio/audio_source.h"
#include "engine/files.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/scene.h"
#include "media/sound_manager.h"
#include "modes/release_mode_manager.h"
#include "player/player.h"
#include "player/worn.h"
#include "save/heroes.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "skills/change_energy_manager.h"
#include "tools/sheet.h"
#include "ui/scroll_circle.h"

using namespace engine;

namespace {

constexpr int kWidth = 720, kHeight = 1280, kGap = 4, kRate = 44100;
int across = 360, down = 640;  // of a picture
bool isClose = false;

// Without a sound device nobody mixes: it is done here, a frame's worth at a time. The mixer sleeps while the game
// moves on, so that its sounds do not run twice as fast.
struct Recorder {
  std::vector<int16_t> samples;

  void Frame() {
    for (AudioSource* source : Scene::Get().FindComponents<AudioSource>()) {
      if (source->clip && source->IsPlaying() && !source->clip->Ready()) source->clip->Decode();
      if (source->clip && source->IsPlaying() && source->Time() == 0) {
        std::printf("%5.2f s: %s %.2f\n", double(samples.size()) / (2 * kRate), source->GetObject().name.c_str(),
                    double(source->volume));
      }
    }
    float mixed[2 * kRate / 60];
    Mixer::Get().SetPaused(false);
    Mixer::Get().Mix(mixed, kRate / 60, kRate);
    Mixer::Get().SetPaused(true);
    for (float one : mixed) samples.push_back(int16_t(std::lround(std::clamp(one, -1.f, 1.f) * 32767)));
  }
  void Write(const std::string& path) const {
    uint32_t bytes = uint32_t(samples.size() * 2),
             head[] = {0x46464952, bytes + 36, 0x45564157, 0x20746d66, 16,   0x00020001,
                       kRate,      kRate * 4,  0x00100004, 0x61746164, bytes};
    std::string file(reinterpret_cast<const char*>(head), sizeof head);
    file.append(reinterpret_cast<const char*>(samples.data()), bytes);
    if (WriteFile(path, file)) std::perror(path.c_str());
  }
};

struct Hero {
  std::vector<int> owns;
  int chapter = 1, room = 3;

  explicit Hero(std::string text) {
    if (size_t at = text.find('@'); at != text.npos) {
      chapter = ParseNumber(text.substr(at + 1, text.find('.') - at - 1), 1);
      room = ParseNumber(text.substr(text.find('.') + 1), 3);
      text.resize(at);
    }
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, '+');) owns.push_back(ParseNumber(part, 0));
  }
  static bool IsHero(int id) { return id > 1000 && id < 1010; }
  static bool IsWorn(int id) { return id > 1'010'000 && id < 1'070'000; }
};

// What happens that is worth a film, and where.
struct Watch {
  std::string what;
  std::map<uint64_t, Vec3> there;  // monsters, by their objects

  bool Sees(const EntityBase& hero, int64_t full, Vec3& place) {
    if (what.empty()) return true;
    place = hero.position();
    if (what == "hurt") return hero.m_EntityData->CurrentHP < full;
    if (what == "heal") return hero.m_EntityData->CurrentHP > full;
    if (what == "level") return hero.m_EntityData->Level > 1;
    if (what == "super") return ScrollCircle::SuperSkillBase && ScrollCircle::SuperSkillBase->RemainTime() < 0.5f;
    if (what == "door") return GameLogic::Release()->Mode().RoomGenerate()->IsDoorOpen();
    std::map<uint64_t, Vec3> now;
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
      if (one && !one->GetIsDead()) now[one->GetObject().Id()] = one->position();
    }
    bool seen = false;
    for (auto& [id, at] : there) {
      if (!now.count(id) && (what != "last" || now.empty())) place = at, seen = true;
    }
    there = std::move(now);
    return seen;
  }
};

Picture Look(const Picture& screen, Vec3 place) {
  if (!isClose) return Smaller(screen, across);
  Vec3 at = GameNode::m_Camera->Get<Camera>()->WorldToScreen(place);
  int left = std::clamp(int(at.x) - across / 2, 0, kWidth - across);
  int top = std::clamp(kHeight - int(at.y) - down * 2 / 3, 0, kHeight - down);
  return Cut(screen, left, top, across, down);
}

struct Moment {
  int frame = -1;  // of the fight
  Vec3 place;
};

// What it wears and whom it has chosen.
void Equip(const Hero& who) {
  LocalSave::mStage().CurrentStage = std::max(LocalSave::mStage().CurrentStage, who.chapter);
  for (int id : who.owns) {
    if (Hero::IsWorn(id)) Wear(id, int(Setting("WORN", 1)));
    if (id < 0)
      LocalSave::mSuperSkillData().UnlockuperSkillOne(-id), LocalSave::mSuperSkillData().SetSelectSuperSkill(-id);
    if (!Hero::IsHero(id)) continue;
    LocalSave::mHeroData().UnlockHero(id);
    LocalSave::mHeroData().SetSelectHero(id), LocalSave::mHeroData().SetSelectHuman(id);
  }
}

// Its skills, and monsters that last.
void Prepare(EntityBase& hero, const Hero& who) {
  for (int id : who.owns) {
    if (id > 1'000'000 && !Hero::IsWorn(id)) hero.AddSkill(id);
  }
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    EntityData& data = *one->m_EntityData;
    data.CurrentHP = data.MaxHP = std::max<int64_t>(1, int64_t(float(data.MaxHP) * Setting("HEALTH", 30)));
  }
}

// The same fight is played twice when something is waited for: drawing takes a hundred times longer than playing.
// Without a strip it only says when that was.
Moment Film(const std::string& content, const Hero& who, Picture* strip, int top, const std::string& sound,
            Moment moment = {}) {
  int from = int(Setting("FROM", 3) * 60), every = int(Setting("EVERY", 4)), frames = int(Setting("FRAMES", 5));
  int records = strip ? int(Setting("SOUND", 0) * 60) : 0;
  float share = Setting("HERO", 1);
  bool energy = Setting("ENERGY", 0) > 0;
  const char* when = std::getenv("WHEN");
  Watch watch{when && !strip ? when : "", {}};
  if (moment.frame >= 0) from = std::max(0, moment.frame - 2 * every);
  Driver play({content, {}, false, kWidth, kHeight});
  play.Frames(5);
  Equip(who);
  SoundManager::Get().SetMusic(Setting("MUSIC", 1) > 0), SoundManager::Get().SetSound(Setting("EFFECTS", 1) > 0);
  TestPlayer player(play, TestPlayer::Good);
  Recorder recorder;
  int since = -1, taken = 0;  // frames of the fight
  player.onFrame = [&](const TestPlayer::Room& room, int frame) {
    EntityBase* hero = GameLogic::Self();
    if (!hero || hero->GetIsDead()) return;
    constexpr int64_t kEnough = 99'999;  // no single hit ends the film
    hero->m_EntityData->MaxHP = std::max(hero->m_EntityData->MaxHP, kEnough);
    int64_t full = int64_t(float(hero->m_EntityData->MaxHP) * share);
    if (since < 0) {
      if (room.id < who.room) {
        hero->m_EntityData->CurrentHP = full;
        if (frame % 40 == 30) GameLogic::Release()->Mode().RoomGenerate()->EnterDoor();
        return;
      }
      if (frame < 30) return;
      since = 0;
      Prepare(*hero, who);
      hero->ChangeHPMust(nullptr, full - hero->m_EntityData->CurrentHP);
    }
    ++since;
    if (std::exchange(energy, false)) ChangeEnergyManager::Get().Energy = ChangeEnergyManager::Get().MaxEnergy;
    if (since <= records) recorder.Frame();
    if (!strip && moment.frame < 0 && since >= from && watch.Sees(*hero, full, moment.place)) moment.frame = since;
    hero->m_EntityData->CurrentHP = full;
    if (!strip || since < from || (since - from) % every != 0 || taken == frames) return;
    Picture seen = Look(play.TakePicture(), moment.frame < 0 ? hero->position() : moment.place);
    Paste(seen, *strip, taken++ * (across + kGap), top);
  };
  player.stop = [&] { return strip ? taken == frames && since >= records : moment.frame >= 0; };
  player.PlayRun(who.chapter, [&](const TestPlayer::Room& room) {
    if (strip && since >= 0) std::printf("room %d: %s\n", room.id, room.end.empty() ? "left" : room.end.c_str());
  });
  if (strip) std::printf("%d draw calls\n", Graphics::Get().LastPicture().drawCalls);
  Mixer::Get().SetPaused(false);
  if (records > 0) recorder.Write(sound);
  for (const std::string& fault : play.TakeFaults()) std::printf("%s\n", fault.c_str());
  return moment;
}

// Each fight gets a process of its own, and leaves its result in memory that both see.
template <class T>
T* Shared(size_t count) {
  void* memory = mmap(nullptr, count * sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (memory == MAP_FAILED) std::perror("fights"), std::exit(1);
  return static_cast<T*>(memory);
}
template <class F>
void Apart(F&& film) {
  std::fflush(stdout);
  pid_t child = fork();
  if (child == 0) film(), std::fflush(stdout), _exit(0);
  int status = 0;
  if (child < 0 || waitpid(child, &status, 0) < 0 || status != 0)
    std::fprintf(stderr, "a fight broke off\n"), std::exit(1);
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 4) return std::fprintf(stderr, "usage: fights PACKED OUT.png HERO...\n"), 2;
  if (const char* close = std::getenv("CLOSE")) isClose = std::sscanf(close, "%dx%d", &across, &down) == 2;
  Picture strip = Sheet(int(Setting("FRAMES", 5)) * (across + kGap), (count - 3) * (down + kGap));
  const size_t row = size_t(strip.width) * size_t(down + kGap);
  uint32_t* drawn = Shared<uint32_t>(row);
  Moment* moment = Shared<Moment>(1);
  for (int i = 3; i < count; ++i) {
    const Hero hero(arguments[i]);
    *moment = {};
    if (std::getenv("WHEN")) {
      Apart([&] { *moment = Film(arguments[1], hero, nullptr, 0, {}); });
      if (moment->frame < 0) {
        std::printf("%s: it does not happen\n", arguments[i]);
        continue;
      }
      std::printf("%s: %d frames into the fight\n", arguments[i], moment->frame);
    }
    auto place = strip.pixels.begin() + std::ptrdiff_t(row) * (i - 3);
    Apart([&] {
      Film(arguments[1], hero, &strip, (i - 3) * (down + kGap),
           std::string(arguments[2]) + "." + std::to_string(i - 2) + ".wav", *moment);
      std::copy_n(place, row, drawn);
    });
    std::copy_n(drawn, row, place);
  }
  return Save(arguments[2], strip);
}
