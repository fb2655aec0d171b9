#pragma once

// Keeps all crews on the phone that the server hasn't got yet: they are sent only as their editor
// is left, and the next start finds them. For every end of a game.
void keepUnsavedCrews();
