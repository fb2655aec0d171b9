#pragma once

// Whom the player sees on trails: somebody of his home screen, else of the crew in use.
int getTrailAdventurer();
