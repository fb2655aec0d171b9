#pragma once

// Tells the rooms below which screens and menus stand behind the ways that they offer.
void registerScreens();
