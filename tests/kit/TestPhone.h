#pragma once

#include <functional>

#include "phone/Phone.h"

// Where the clocks of tests begin.
constexpr int64_t kNoonInJapan = 1'700'017'200;

// The phone that all tests of a program share, started by the first that asks: without a window,
// on a fresh folder, with held clocks and no scene. When the program ends, misuse of the Java
// machine fails it. Where a test has ended the application, as by a back key that came before the
// popup it was meant for, it is opened again.
Phone& testPhone();

// Does something each half second of the game until it has led to the mark.
bool repeatUntil(Phone& phone, const std::function<bool()>& mark, const std::function<void()>& act);
