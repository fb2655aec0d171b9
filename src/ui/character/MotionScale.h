#pragma once

#include <string>

class LTSSPlayer;

// Animations of a character were drawn at different sizes. By how much one for the other side has
// to be scaled to be as large as the plain one; 1 if either doesn't tell.
float scaleToPlainMotion(const LTSSPlayer& figure, const std::string& plainFile);
