#pragma once

#include <string>

// Joins the pictures NAME-left-N and NAME-right-N, which two phones have taken, as NAME-N.
void joinPictures(const std::string& name);
