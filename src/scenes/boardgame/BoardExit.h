#pragma once

class RZSceneBase;
struct BoardStep;

// The screen to which a voyage leads when it ends or a battle comes.
RZSceneBase* createBoardExit(const BoardStep& step);
