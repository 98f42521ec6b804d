// Who hears what, and when, while everybody may come and go in the middle of it.
#include "ui/facade.h"

#include <gmock/gmock.h>

#include "core/notify_const.h"

using namespace Pivotra::Patterns;
using engine::MakeOwn;
using testing::ElementsAre;

namespace {

struct FacadeTest : testing::Test {
  struct Hearer : Mediator {
    Hearer(FacadeTest& test, std::string name, std::vector<std::string_view> names)
        : Mediator(std::move(name)), test(test), names(std::move(names)) {}
    FacadeTest& test;
    std::vector<std::string_view> names;
    std::function<void()> then;
    std::vector<std::string_view> ListNotificationInterests() const override { return names; }
    void HandleNotification(const Notification& note) override {
      test.told.push_back(MediatorName + " " + std::string(note.Name));
      if (then) then();
    }
    void OnRegister() override { test.told.push_back(MediatorName + " in"); }
    void OnRemove() override { test.told.push_back(MediatorName + " out"); }
  };
  // The facade takes ownership, so the reference lasts as long as the mediator stays registered;
  // for a name already taken it must not be used.
  Hearer& Add(std::string name, std::vector<std::string_view> names) {
    auto made = MakeOwn<Hearer>(*this, std::move(name), std::move(names));
    Hearer& hearer = *made;
    facade.RegisterMediator(std::move(made));
    return hearer;
  }
  std::vector<std::string> Told() { return std::exchange(told, {}); }

  // Members are built in this order: cores has to stand before Instance() is asked for the facade.
  Pivotra::Cores cores;
  Facade& facade = Facade::Instance();
  std::vector<std::string> told;
};

TEST_F(FacadeTest, InTheOrderOfRegistrationAsOftenAsListed) {
  Add("A", {"gold", "gold"});
  Add("B", {"gold"});
  Add("A", {"key"});
  EXPECT_THAT(Told(), ElementsAre("A in", "B in")) << "the first of a name stays";
  facade.SendNotification("gold");
  EXPECT_THAT(Told(), ElementsAre("A gold", "A gold", "B gold"));
  // Nobody hears "key", as the second A that listed it was turned away. PUB_NOTIFICATION reaches
  // both without being listed, and A just once although it lists "gold" twice.
  facade.SendNotification("key");
  facade.SendNotification(NotifyConst::PUB_NOTIFICATION);
  EXPECT_THAT(Told(), ElementsAre("A PUB_NOTIFICATION", "B PUB_NOTIFICATION"));
  EXPECT_TRUE(facade.RemoveMediator("A"));
  EXPECT_FALSE(facade.RemoveMediator("A"));
  facade.SendNotification("gold");
  EXPECT_THAT(Told(), ElementsAre("A out", "B gold"));
}

TEST_F(FacadeTest, WhoLeavesMeanwhileStillHearsItAndWhoComesDoesNot) {
  // Sending goes through the listeners as they stood at the start, so B hears the note after its
  // own removal and C waits for the next. A is removed while its own function is running, so it
  // has to stay alive until that returns.
  Add("A", {"gold"}).then = [this] {
    facade.RemoveMediator("A");
    facade.RemoveMediator("B");
    Add("C", {"gold"});
  };
  Add("B", {"gold"});
  Told();
  facade.SendNotification("gold");
  EXPECT_THAT(Told(), ElementsAre("A gold", "A out", "B out", "C in", "B gold"));
  facade.SendNotification("gold");
  EXPECT_THAT(Told(), ElementsAre("C gold"));
}

// What RegisterProxy is given here: NAME is the key for lookups, and Transfer travels in Data as a
// std::any that must be cast back to exactly this type.
struct Prize {
  static constexpr const char* NAME = "Prize";
  struct Transfer {
    int gold;
  };
};

TEST_F(FacadeTest, TheLastProxyOfANameCounts) {
  EXPECT_FALSE(facade.HasProxy("Prize"));
  int closed = 0;
  facade.RegisterProxy<Prize>({3}, [&] { ++closed; });
  facade.RetrieveProxy("Prize")->Event_Para0();
  EXPECT_EQ(closed, 1);
  // Registered without a callback, the new proxy also drops the old one's: Event_Para0 may still
  // be called and closed stays at 1.
  facade.RegisterProxy<Prize>({5});
  EXPECT_EQ(std::any_cast<Prize::Transfer>(facade.RetrieveProxy("Prize")->Data).gold, 5);
  facade.RetrieveProxy("Prize")->Event_Para0();
  EXPECT_EQ(closed, 1);
}

TEST_F(FacadeTest, CommandsAndOtherCores) {
  int ran = 0;
  // Returns a new command on each call, while the macro below is registered as one finished object
  // and is spent after its first run.
  auto count = [&] {
    return engine::Own<SimpleCommand>(MakeOwn<DelegateCommand>([&](const Notification&) { ++ran; }));
  };
  facade.RegisterCommand("go", count);
  facade.RegisterCommand("go",
                         engine::Own<SimpleCommand>(MakeOwn<MacroCommand>(std::vector<CommandType>{count, count})));
  facade.SendNotification("go");
  facade.SendNotification("go");
  EXPECT_EQ(ran, 2) << "the second replaced the first, and a macro runs its parts once";
  EXPECT_TRUE(facade.RemoveCommand("go"));
  facade.SendNotification("go");
  EXPECT_EQ(ran, 2);
  Facade::GetInstance("other").RegisterCommand("all", count);
  facade.RegisterCommand("all", count);
  // The command runs once in each of the two cores, 2 + 1 + 1 = 4.
  Facade::BroadcastNotification({"all", {}, {}});
  EXPECT_EQ(ran, 4);
  Facade::RemoveCore("other");
  EXPECT_FALSE(Facade::HasCore("other"));
  EXPECT_EQ((Notification{"gold", 5, {}}.ToString()), "Notification Name: gold\nBody:5\nType:null");
}

}  // namespace
