#pragma once

// Whom the player sees on trails: somebody of his home screen, else of the crew in use.
int getTrailAdventurer();
// The same, also while a lesson lends somebody.
int getOwnAdventurer();
