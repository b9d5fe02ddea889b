// The kinds of stand-in pictures: what a rule of the table in StandIn.cpp can name as its painter.
#pragma once

#include <string_view>

#include "engine/draw/Paint.h"
#include "engine/draw/StandIn.h"

namespace art {

// What a painter gets to know of the path and of the rule that fitted.
struct Job {
    std::string_view name;  // without folders and ending
    int w = 0, h = 0;
    Color color;  // named by the name or the rule; alpha 0: neither
    std::string_view what;  // the rule's motif or sign
    bool pressed = false;  // the second look of a button, a tab, a row
    uint32_t hash = 0;  // of the whole path
    uint32_t number = 0;  // the first in the name, else in `what`, else the hash
};

namespace kind {

// Grounds; all but the views stretch as nine-slices.
StandIn window(const Job&);  // a whole window's frame
StandIn halfWindow(const Job&);  // its left half; the layout adds the mirror image
StandIn panel(const Job&);  // a field inside a window
StandIn framed(const Job&);  // the same with a gold line: message boxes, tips
StandIn shade(const Job&);  // a plain dark plate
StandIn veil(const Job&);  // one of the pure colour
StandIn strip(const Job&);  // fades out at both ends
StandIn fadeOut(const Job&);  // fades out to the right
StandIn parchment(const Job&);
StandIn title(const Job&);
StandIn halfTitle(const Job&);
StandIn row(const Job&);  // a line of a list
StandIn chosenRow(const Job&);
StandIn banner(const Job&);  // hangs down
StandIn shadow(const Job&);
StandIn warning(const Job&);
StandIn nothing(const Job&);
StandIn quarter(const Job&);  // a quarter of a circle chart
StandIn ray(const Job&);  // light behind a prize
StandIn pedestal(const Job&);
StandIn wheel(const Job&);  // of fortune: eight sectors around a hub, the first one above
StandIn links(const Job&);  // beads between two points
StandIn towerFloor(const Job&);

// Controls.
StandIn button(const Job&);
StandIn tab(const Job&);
StandIn sideTab(const Job&);
StandIn round(const Job&);  // a round button with the sign `what`
StandIn slot(const Job&);  // an empty place for an icon
StandIn lockedSlot(const Job&);
StandIn quality(const Job&);  // the same in a quality's colour
StandIn medallion(const Job&);
StandIn choice(const Job&);
StandIn box(const Job&);
StandIn tick(const Job&);
StandIn trough(const Job&);
StandIn filling(const Job&);
StandIn bubble(const Job&);
StandIn hanging(const Job&);  // a bubble below its tail
StandIn speech(const Job&);

// Marks and icons.
StandIn dot(const Job&);
StandIn sign(const Job&);  // the sign `what`
StandIn grade(const Job&);  // the letter at the name's end
StandIn medal(const Job&);
StandIn stamp(const Job&);
StandIn plaque(const Job&);
StandIn flourish(const Job&);
StandIn cover(const Job&);  // a round dark plate, also used to cut heads round
StandIn icon(const Job&);  // the motif `what`, or the one that the name asks for
StandIn greyIcon(const Job&);
StandIn pile(const Job&);  // the motif `what` heaped up, the higher the greater the number in the name
StandIn faint(const Job&);  // what an empty slot waits for
StandIn emblem(const Job&);  // the motif on a round coloured ground
StandIn badge(const Job&);
StandIn corner(const Job&);  // a ribbon across the top left corner
StandIn rank(const Job&);
StandIn item(const Job&);  // by its kind, or what a figure wears by the number of its set
StandIn headFrame(const Job&);
StandIn chatBubble(const Job&);
StandIn ornament(const Job&);  // at a corner of a bubble
StandIn spiritStone(const Job&);
StandIn skill(const Job&);
StandIn buff(const Job&);
StandIn rune(const Job&);
StandIn chapter(const Job&);
StandIn beast(const Job&);
StandIn mount(const Job&);
StandIn smiley(const Job&);

// Figures.
StandIn petHead(const Job&);
StandIn careerHead(const Job&);
StandIn careerMark(const Job&);
StandIn careerBody(const Job&);
StandIn newRole(const Job&);  // dressed by its career, "nan" or "nv" by its sex
StandIn boyHead(const Job&);
StandIn boy(const Job&);
StandIn girl(const Job&);
StandIn darkGirl(const Job&);
StandIn person(const Job&);
StandIn poster(const Job&);  // a person before a landscape
StandIn book(const Job&);  // and a book
StandIn monsterHead(const Job&);
StandIn monsterBody(const Job&);
StandIn lair(const Job&);  // a monster before a landscape

// Places.
StandIn login(const Job&);
StandIn loadingA(const Job&);
StandIn loadingB(const Job&);
StandIn festival(const Job&);
StandIn view(const Job&);
StandIn dimView(const Job&);
StandIn colouredView(const Job&);
StandIn largeView(const Job&);  // painted at half size
StandIn chart(const Job&);
StandIn worldChart(const Job&);
StandIn island(const Job&);
StandIn logo(const Job&);

}  // namespace kind
}  // namespace art
