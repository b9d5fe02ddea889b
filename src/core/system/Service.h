// A neighbour that may not exist yet. A floor declares what it needs of a feature as a small interface; the
// feature provides it when it comes. Until then `get` gives nothing, and callers go on without. (A single question that
// has an answer without the feature is a Hook, see core/config/Hooks.h.)
//
//     if (auto* battle = AutoBattle::get()) battle->stopHangUp("切换地图");
#pragma once

template <class Interface> class Service {
public:
    static Interface* get() { return provided_; }

protected:
    Service() = default;
    virtual ~Service() {
        if (provider_ == this) provider_ = nullptr, provided_ = nullptr;
    }
    // In the constructor of whoever provides it.
    void provide() { provider_ = this, provided_ = static_cast<Interface*>(this); }

private:
    static inline Service* provider_ = nullptr;
    static inline Interface* provided_ = nullptr;
};
