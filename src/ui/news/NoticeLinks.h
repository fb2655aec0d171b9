#pragma once

#include <cstdint>

class AppInformationModel;
class RZSceneBase;
struct TextAreaImageObject;

// Where the notices of the operators lead to from the screen that shows them.
namespace NoticeLinks {

// Whether a tap on the notice opens its text.
bool hasDetails(const AppInformationModel& notice);
// Whether it leads anywhere at all.
bool isLink(const AppInformationModel& notice);
bool isOfBoardGame(const AppInformationModel& notice);
void follow(RZSceneBase& screen, const AppInformationModel& notice);
// Follows a piece of a notice's text. Some mean the gacha that the text is about.
void follow(RZSceneBase& screen, const TextAreaImageObject& link, int64_t gashaId);

}  // namespace NoticeLinks
