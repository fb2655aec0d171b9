#pragma once

// A group of so many errands for beginners.
void addManyErrands(int count, int firstId = 1);

// Makes the book of errands anew, and the list of that group.
void openManyErrands();
