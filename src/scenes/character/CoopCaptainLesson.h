#pragma once

class RZSceneBase;

// Where a new player in the co-op event learns to release what a captain can do for two players: on
// the character that the event's top has been given for it. It leads back there.
RZSceneBase* createCoopCaptainLesson();
