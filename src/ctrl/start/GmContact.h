// The game master's contact, to be copied into the messenger where the players are looked after.
#pragma once

#include <functional>
#include <string>

class Owner;

// `show` is called only with a contact. A refusal is told as the center server words it; without any reply nothing comes.
void askGmContact(Owner& owner, std::function<void(const std::string& contact)> show);
