#pragma once

class RZSceneBase;

// Where the player goes on once he has seen what a quest has brought. Never null.
RZSceneBase* createSceneAfterQuest();
