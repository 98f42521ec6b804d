// How quickly windows come, and what a long list costs while it scrolls.
#include <map>

#include "core/notify_const.h"
#include "engine/clock.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "figures/figures.h"
#include "player/sample_windows.h"
#include "props/allocations.h"
#include "screens/achieve/achieve_window.h"
#include "screens/hero/char_page.h"
#include "screens/mail/mail_list.h"
#include "screens/main/main_window.h"

using namespace engine;

namespace {

// Those of the menu and of runs that somebody may open: the slowest of them counts.
using Openings = std::map<WindowID, double>;  // each at its best
void Take(Openings& times, WindowID id, double ms) {
  auto [known, isNew] = times.try_emplace(id, ms);
  known->second = std::min(known->second, ms);
}
void PrintSlowest(const char* name, const Openings& times) {
  auto [id, ms] = *std::ranges::max_element(times, {}, &Openings::value_type::second);
  Print(name, ms, ("ms (window " + std::to_string(id) + ")").c_str());
}

void OpenAll(bool inRun, Openings& first, Openings& again) {
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  if (inRun) BeginSampleRun(play);
  auto picture = [] { Graphics::Get().TakePicture(9, 16); };  // of few pixels: this is not about the driver
  picture();
  for (const auto& row : UIResourceDefine::All()) {
    bool fits = row.State == (inRun ? UIResourceDefine::InBattle : UIResourceDefine::InMenu) ||
                (!inRun && row.State == UIResourceDefine::Anywhere);
    if (!fits || !WindowUI::CanShow(row.id) || WindowUI::IsWindowOpened(row.id) || row.id == WindowID_Battle ||
        row.id == WindowID_BattleLoad || row.id == WindowID_VideoPlay) {  // a film takes its own time
      continue;
    }
    for (Openings* times : {&first, &again}) {
      double ms = BestMs(1, [&] {
        OpenSample(row.id);
        play.Frames(1);
      });
      // What its first picture takes beyond the next one: pictures and letters that nobody has seen before.
      if (times == &first) ms += BestMs(1, picture) - BestMs(3, picture);
      Take(*times, row.id, ms);
      play.Frames(20);
      WindowUI::CloseWindow(row.id);
      play.Frames(20);
    }
  }
  if (inRun) GameLogic::Release()->Release();
}

// Allocations of a frame in which a list scrolls, beyond those of one in which it stands.
double Scrolling(Driver& play, RectTransform& content) {
  constexpr int kFrames = 301;
  auto median = [&](float speed) {
    std::vector<size_t> taken;
    for (int i = 0; i < kFrames; ++i) {
      content.SetAnchoredPosition({0, speed * float(i)});
      size_t before = Allocations();
      play.Frames(1);
      taken.push_back(Allocations() - before);
    }
    std::nth_element(taken.begin(), taken.begin() + kFrames / 2, taken.end());
    return double(taken[kFrames / 2]);
  };
  const double still = median(0);
  return median(30) - still;
}

// The hero page of somebody who owns 1,000 pieces: how soon it is there again, and what its bag costs as it scrolls.
double BagFigures() {
  constexpr int kPieces = 1000, kRounds = 8, kHero = 1, kBattle = 2;
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  for (int i = 0; i < kPieces; ++i) {
    LocalSave::EquipOne piece = LocalSave::GetNewEquipByID(1010101 + i % 4 * 100 + i / 4 % 6, 1);
    piece.UniqueID = "piece" + std::to_string(i);
    piece.bNew = false;
    LocalSave::AddEquipInternal(std::move(piece));
  }
  play.Frames(60);
  WindowUI::SendNotification(NotifyConst::MainUI::UpdatePage);  // it is unlocked now
  MainModuleCtrl::GotoMainPage(kHero);                          // and made
  play.Frames(60);
  auto& page = *Scene::Get().FindComponent<CharUICtrl>();
  double best = 1e9;
  for (int i = 0; i < kRounds; ++i) {
    MainModuleCtrl::GotoMainPage(kBattle);
    play.Frames(60);
    if (page.IsOpen()) throw std::logic_error("the hero page stays open");
    best = std::min(best, BestMs(1, [&] {
                      MainModuleCtrl::GotoMainPage(kHero);
                      play.Frames(1);
                    }));
    if (!page.IsOpen()) throw std::logic_error("the hero page stays shut");
    play.Frames(60);
  }
  Print("bag_1000_ms", best, "ms");

  return Scrolling(play, *page.mScroll->content);
}

// What 1,000 letters cost.
double MailFigures() {
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  FillMailBox();
  auto& letters = LocalSave::Mail().list;
  while (letters.size() < 1000) {
    auto letter = letters[letters.size() % 7];
    letter.m_strTitle += " " + ToText(letters.size());
    letter.m_strContent = ToText(letters.size()) + " " + letter.m_strContent;
    letter.m_i64PubTime -= 5000 * letters.size();
    letters.push_back(std::move(letter));
  }
  WindowUI::ShowWindow(WindowID_Mail);
  play.Frames(120);
  return Scrolling(play, *Scene::Get().FindComponent<MailUICtrl>()->mInfinity->infinity->scrollRect->content);
}

// The achievements of a chapter that has 1,000.
double AchieveFigures() {
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  WindowUI::ShowWindow(WindowID_Achieve);
  play.Frames(120);
  auto& list = *Scene::Get().FindComponent<AchieveItemCtrl>()->mInfinity;
  list.updatecallback = [](int entry, AchieveOneCtrl& row) { row.Init(entry, 4001 + entry % 6 * 10); };
  list.Show(1000);
  return Scrolling(play, *list.infinity->scrollRect->content);
}

}  // namespace

void WindowFigures() {
  constexpr int kRounds = 3;
  Openings first, again;
  for (int i = 0; i < kRounds; ++i) {
    for (bool inRun : {false, true}) OpenAll(inRun, first, again);
  }
  PrintSlowest("window_first_ms", first);
  PrintSlowest("window_again_ms", again);
  Print("list_1000_allocations", std::max({BagFigures(), MailFigures(), AchieveFigures()}), "a frame");
}
