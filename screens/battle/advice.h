// A word of advice, as a text's id: for the chapter that is played and for what has hurt the hero last, or something
// that is always good to know. It stays for three curtains, then comes another.
#pragma once

#include <string>

std::string Advice();
