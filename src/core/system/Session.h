// One stay in the game, from the start screen to the next restart. All controllers belong to it, so
// nothing that was learnt of one role is left when another one enters.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "core/system/Listening.h"

class CtrlBase : public Listening<Owner> {};

class Session {
public:
    static Session& current();
    static void restart();  // ends every controller, the newest first

    template <class T> T& get() {
        if (CtrlBase* found = find(typeid(T))) return static_cast<T&>(*found);
        Making making(*this, typeid(T));
        auto made = std::make_unique<T>();
        return static_cast<T&>(keep(typeid(T), std::move(made)));
    }
    CtrlBase* find(std::type_index type) const;

private:
    // Two controllers whose constructors ask for each other would never end: that is refused with their names.
    struct Making {
        Making(Session& session, std::type_index type);
        ~Making();
        Session& session;
    };
    CtrlBase& keep(std::type_index type, std::unique_ptr<CtrlBase> made);

    std::unordered_map<std::type_index, CtrlBase*> byType_;
    std::vector<std::unique_ptr<CtrlBase>> made_;
    std::vector<std::type_index> making_;
};

// Base of a feature's controller: one instance a session, made on first use.
template <class T> class Ctrl : public CtrlBase {
public:
    static T& getInstance() { return Session::current().get<T>(); }
    static T* existing() { return static_cast<T*>(Session::current().find(typeid(T))); }  // nothing before its first use
};
