#pragma once

#include <functional>
#include <string>

class Lesson;
class Phone;

// The lesson over the running screen; null without one.
Lesson* findLesson();
// Whether these words are a part of what is said there just now, over all lines.
bool lessonSays(const std::string& words);
// Taps where it wants it; false when no tap leads on there.
bool followLesson(Phone& phone);
// Does what lessons show, and "otherwise" between them, until the mark is there. Where it never
// comes a picture is left, named after the test.
bool followLessonsUntil(
    Phone& phone, const std::function<bool()>& mark,
    const std::function<void()>& otherwise = [] {});
