#pragma once

#include <string>

class Phone;

// Plays a player: steps such as "wait 1; tap 160 240; back". Throws on a step that it doesn't
// know; false when the application has ended meanwhile.
bool playScript(Phone& phone, const std::string& script);

// The steps, for --help.
const char* scriptHelp();
