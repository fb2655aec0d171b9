#pragma once

#include <functional>

#include "data/deck/ArenaDeck.h"
#include "scenes/deck/CrewVisit.h"
#include "ui/character/CharacterVisit.h"

class CrewEditor;

// How the crews of the arena are edited.
//
//     pushScene(new CrewEditor({.kind = &ArenaCrews::kind(ArenaKind::Attack)}));
namespace ArenaCrews {

const CrewKind& kind(ArenaKind kind);
// For close looks at whoever fights in such crews.
CharacterVisit::From placeOf(ArenaKind kind);

// A close look at a member, from which he may be raised. Nothing happens for null. Who is to lead a
// grand party first shows what he does there.
void showDetails(CrewEditor& editor, ArenaKind kind, const DeckCharacter& member,
                 bool hasLeader = false, bool opensGp = false);
// Asks for which attribute or type, and fills the shown crew.
void buildOne(CrewEditor& editor, ArenaKind kind);
// Asks for the leader, and fills his three crews.
void buildParty(CrewEditor& editor);

}  // namespace ArenaCrews
