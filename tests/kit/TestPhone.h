#pragma once

#include "phone/Phone.h"

// The phone that all tests of a program share, started by the first that asks: without a window,
// on a fresh folder, with held clocks and no scene. When the program ends, misuse of the Java
// machine fails it.
Phone& testPhone();
