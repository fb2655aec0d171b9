#pragma once

#include <functional>

class RZNormalScene;

// The player's grade, the highest that he has had, and how all are reached.
void showGrades(RZNormalScene& screen);
void showHelpOnGrades(RZNormalScene& screen, const std::function<void()>& closed = {});
