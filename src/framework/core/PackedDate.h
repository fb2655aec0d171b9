#pragma once

#include <cstdint>

// Dates and times of day as the tables hold them: the numbers 20240131 and 123000.

// When a schedule starts or finishes. Without a date (0 or less) that is today; without a time it
// is the day's first or last second. -1 when neither is set nor a day of the week.
int64_t scheduleStart(int date, int time, int dayOfWeek);
int64_t scheduleFinish(int date, int time, int dayOfWeek);

// -1 when one of them is negative.
int64_t packedMoment(int date, int time);
int packedSeconds(int time);

int packedDate(int64_t moment);
int packedTime(int64_t moment);
