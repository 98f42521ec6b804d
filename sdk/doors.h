// What the phone's own services would answer: on the machines that we build for there are none, and these are the
// answers. How asking works: core/ask.h.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace sdk {

// Sign-in with the account that the phone knows.
class GameServices {
 public:
  struct User {
    std::string id, name;
  };
  virtual bool Available() const { return false; }
  // `done` is called once.
  virtual void Authenticate(std::function<void(bool success, const std::string& error)> done) {
    done(false, "there are no game services");
  }
  virtual User LocalUser() const { return {}; }  // once signed in
};

}  // namespace sdk
