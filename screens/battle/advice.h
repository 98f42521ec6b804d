// A word of advice, as a text's id: for the chapter that is played and for what has hurt the hero last, or something
// that is always good to know. Never the same twice in a row.
#pragma once

#include <string>

std::string Advice();
