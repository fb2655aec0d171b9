#pragma once

// Tells the rooms below, which may not include screens, where their buttons lead.
void registerScreens();
