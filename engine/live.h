// Things that end while others still refer to them: scene objects, components, entity data, weapons, skills, buffs.
//
//   Own<T>    the one owner. When it lets go, the thing has ended.
//   Ref<T>    keeps no memory; reads as none from the moment the thing has ended. Copying it costs nothing.
//   Keep<T>   also keeps the memory, so that the last values of an ended thing can be read.
//   Lease<T>  a Ref that also ends when a pool takes the thing back.
//
// Main thread only.
#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace engine {

class Live {
 public:
  Live();
  Live(const Live&) = delete;
  Live& operator=(const Live&) = delete;
  virtual ~Live();

  // False once the owner has let go; only a Keep can still see it then.
  bool Alive() const { return alive_; }
  // A pool calls this when it takes the thing back: leases end, everything else goes on.
  void EndLeases() { ++lease_; }

 private:
  template <class T>
  friend class Own;
  template <class T>
  friend class Ref;
  template <class T>
  friend class Keep;
  template <class T>
  friend class Lease;

  // A slot of the table that tells refs whether their target still lives.
  struct Slot {
    uint32_t generation = 0;
    uint32_t nextFree = 0;
  };
  static const Slot& SlotAt(uint32_t index) { return slots_[index]; }
  static inline Slot* slots_ = nullptr;

  virtual void Ended() {}  // the owner has let go; what this owns ends too
  void End();              // refs read none from here on
  void AddKeep() const { ++keeps_; }
  void DropKeep() const {
    if (--keeps_ == 0) delete this;
  }

  uint32_t slot_;
  uint32_t generation_;
  uint32_t lease_ = 0;
  mutable uint32_t keeps_ = 0;
  bool alive_ = true;
};

template <class T>
class Own {
 public:
  Own() = default;
  Own(std::nullptr_t) {}
  explicit Own(T* made) : target_(made) {
    if (target_) Base()->AddKeep();
  }
  Own(Own&& other) noexcept : target_(std::exchange(other.target_, nullptr)) {}
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Own(Own<U>&& other) noexcept : target_(other.Release()) {}
  Own& operator=(Own&& other) noexcept {
    if (this != &other) {
      T* old = std::exchange(target_, std::exchange(other.target_, nullptr));
      Drop(old);
    }
    return *this;
  }
  ~Own() { Drop(target_); }

  T* get() const { return target_; }
  T* operator->() const { return target_; }
  T& operator*() const { return *target_; }
  explicit operator bool() const { return target_ != nullptr; }
  void reset() { *this = Own(); }

  // Hands the ownership over without ending anything; for conversions between owners.
  T* Release() { return std::exchange(target_, nullptr); }

 private:
  const Live* Base() const { return target_; }
  static void Drop(T* target) {
    if (!target) return;
    Live* live = target;
    live->End();
    live->DropKeep();
  }
  T* target_ = nullptr;
};

template <class T, class... Args>
Own<T> MakeOwn(Args&&... args) {
  return Own<T>(new T(std::forward<Args>(args)...));
}

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target) {
    if (target) {
      const Live* live = target;
      slot_ = live->slot_;
      generation_ = live->generation_;
    }
  }
  template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
  Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

  // None once the target has ended.
  T* get() const { return target_ && Live::SlotAt(slot_).generation == generation_ ? target_ : nullptr; }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }
  explicit operator bool() const { return get() != nullptr; }
  bool operator==(const Ref& other) const { return get() == other.get(); }
  bool operator==(const T* other) const { return get() == other; }

 private:
  T* target_ = nullptr;
  uint32_t slot_ = 0;
  uint32_t generation_ = 0;
};

template <class T>
class Keep {
 public:
  Keep() = default;
  Keep(std::nullptr_t) {}
  Keep(T* target) : target_(target) {
    if (target_) Base()->AddKeep();
  }
  Keep(const Ref<T>& ref) : Keep(ref.get()) {}
  Keep(const Keep& other) : Keep(other.target_) {}
  Keep(Keep&& other) noexcept : target_(std::exchange(other.target_, nullptr)) {}
  Keep& operator=(Keep other) noexcept {
    std::swap(target_, other.target_);
    return *this;
  }
  ~Keep() {
    if (target_) Base()->DropKeep();
  }

  // The target itself, ended or not: ask Alive() before changing anything.
  T* get() const { return target_; }
  T* operator->() const { return target_; }
  T& operator*() const { return *target_; }
  explicit operator bool() const { return target_ != nullptr; }

 private:
  const Live* Base() const { return target_; }
  T* target_ = nullptr;
};

template <class T>
class Lease {
 public:
  Lease() = default;
  Lease(std::nullptr_t) {}
  Lease(T* target) : ref_(target), lease_(target ? static_cast<const Live*>(target)->lease_ : 0) {}

  // None once the target has ended or has gone back to its pool.
  T* get() const {
    T* target = ref_.get();
    return target && static_cast<const Live*>(target)->lease_ == lease_ ? target : nullptr;
  }
  T* operator->() const { return get(); }
  T& operator*() const { return *get(); }
  explicit operator bool() const { return get() != nullptr; }

 private:
  Ref<T> ref_;
  uint32_t lease_ = 0;
};

}  // namespace engine
