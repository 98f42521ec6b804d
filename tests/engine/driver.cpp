// What graphics drivers never free is no leak of ours.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() {
  return "leak:swrast_dri\nleak:libLLVM\nleak:libEGL\nleak:libgallium\nleak:libglapi\n";
}
