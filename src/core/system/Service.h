// A neighbour that may not exist yet. A floor declares what it needs of a feature as a small interface; the
// feature provides it when it comes. Until then `get` gives nothing, and callers go on without:
//
//     if (auto* battle = AutoBattle::get()) battle->stopHangUp("切换地图");
#pragma once

template <class Interface>
class Service {
public:
    static Interface* get() { return provided_; }

protected:
    Service() = default;
    virtual ~Service() {
        if (provider_ == this) provided_ = nullptr, provider_ = nullptr;
    }
    // In the constructor of whoever provides it.
    void provide() { provided_ = static_cast<Interface*>(this), provider_ = this; }

private:
    static inline Interface* provided_ = nullptr;
    static inline Service* provider_ = nullptr;        // the same, still known when the interface has ended
};
