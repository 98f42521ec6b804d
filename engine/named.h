// Members under their own names, each written once:
//
//   NAMED(f, width, Handle)("Left", Left_)      f("width", width)("Handle", Handle)("Left", Left_)
//
// So records and components list what is read, copied, printed or sent (fields.h, json.h, tables/record.h).
#pragma once

#define NAMED(list, ...) list NAMED_AGAIN(NAMED_ONE(__VA_ARGS__))

// A macro does not call itself: each NAMED_ONE leaves the next one to be found when the text is read again. That
// happens often enough for 80 names.
#define NAMED_ONE(name, ...) (#name, name) __VA_OPT__(NAMED_NEXT NAMED_PARENS(__VA_ARGS__))
#define NAMED_NEXT() NAMED_ONE
#define NAMED_PARENS ()
#define NAMED_AGAIN(...) NAMED_AGAIN4(NAMED_AGAIN4(NAMED_AGAIN4(NAMED_AGAIN4(__VA_ARGS__))))
#define NAMED_AGAIN4(...) NAMED_AGAIN3(NAMED_AGAIN3(NAMED_AGAIN3(NAMED_AGAIN3(__VA_ARGS__))))
#define NAMED_AGAIN3(...) NAMED_AGAIN2(NAMED_AGAIN2(NAMED_AGAIN2(NAMED_AGAIN2(__VA_ARGS__))))
#define NAMED_AGAIN2(...) __VA_ARGS__
