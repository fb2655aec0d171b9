/*
 * Converts between moments and decimal numbers whose digit pairs are the parts of a date or time,
 * taking them apart by division and remainder.
 */
#include "framework/core/PackedDate.h"

#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"

using lussetBase::util::LTDateTime;

static int64_t scheduled(int date, int time, int dayOfWeek, int unsetTime) {
    // The day of the week only decides whether there is a schedule; it does not move the date.
    if (date <= 0 && time <= 0 && dayOfWeek < 0) {
        return -1;
    }
    // A time of 0 counts as unset, so a finish at 0 means 235959.
    return packedMoment(date > 0 ? date : packedDate(Clock::wallSeconds()),
                        time > 0 ? time : unsetTime);
}

int64_t scheduleStart(int date, int time, int dayOfWeek) {
    return scheduled(date, time, dayOfWeek, 0);
}

int64_t scheduleFinish(int date, int time, int dayOfWeek) {
    return scheduled(date, time, dayOfWeek, 235959);
}

int64_t packedMoment(int date, int time) {
    if (date < 0 || time < 0) {
        return -1;
    }
    return LTDateTime(date / 10000, date / 100 % 100, date % 100, time / 10000, time / 100 % 100,
                      time % 100)
        .timeStamp();
}

// 123045 gives 12 * 3600 + 30 * 60 + 45 = 45045.
int packedSeconds(int time) {
    return time / 10000 * 3600 + time / 100 % 100 * 60 + time % 100;
}

int packedDate(int64_t moment) {
    const LTDateTime date(moment);
    return date.year() * 10000 + date.month() * 100 + date.day();
}

int packedTime(int64_t moment) {
    const LTDateTime date(moment);
    return date.hour() * 10000 + date.minute() * 100 + date.second();
}
