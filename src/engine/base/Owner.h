// Everything that waits for something (a timer, an event, an answer from the network) waits on behalf of
// an owner, and ends with it. There is no way to wait without one.
#pragma once

#include <memory>

// Tells whether an owner still lives, without keeping it alive.
class Life {
public:
    Life() = default;
    explicit Life(std::shared_ptr<const bool> alive) : alive_(std::move(alive)) {}
    bool over() const { return !alive_ || !*alive_; }

private:
    std::shared_ptr<const bool> alive_;
};

class Owner {
public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner() { endLife(); }

    Life life() const {
        if (!alive_) alive_ = std::make_shared<bool>(!ended_);
        return Life(alive_);
    }
    bool isAlive() const { return !ended_; }

protected:
    // From here on nothing that was registered for this owner runs any more, though the object may
    // stay in memory for the rest of the frame.
    void endLife() {
        ended_ = true;
        if (alive_) *alive_ = false;
    }

private:
    mutable std::shared_ptr<bool> alive_;
    bool ended_ = false;
};

// A pointer to somebody else's object that becomes empty when the object ends.
template <class T> class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : object_(object) {
        if (object) life_ = object->life();
    }
    T* get() const { return object_ && !life_.over() ? object_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    Life life_;
};

// True for nothing, and for what has ended.
template <class T> bool IsObjNull(const Weak<T>& object) { return !object; }
inline bool IsObjNull(const Owner* object) { return !object || !object->isAlive(); }
