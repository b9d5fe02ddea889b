// The row of small notices on the main screen; see core/pop/SmallIcons.h.
#pragma once

#include "core/pop/SmallIcons.h"
#include "core/system/Listening.h"
#include "engine/ui/ListView.h"

class Button;

class MainSmallIcons final : public Listening<Owner> {
public:
    explicit MainSmallIcons(ListView& row);
    void addSmallIcon(int id, std::function<void()> callback = {});
    void removeSmallIcon(int id);  // the first one of that id
    Button* getIconByTag(int id) const;

private:
    void tapped(int id, const std::function<void()>& callback);
    void remove(const Node& icon);
    ListView& row_;
};
