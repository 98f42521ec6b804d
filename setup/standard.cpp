// Only there to be compiled with setup/standard.h.
