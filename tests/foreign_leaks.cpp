// For builds with the address sanitizer: what graphics drivers and the libraries under them never free is not our leak.
// They are known by name only as long as they stay loaded.
extern "C" int dlclose(void*) { return 0; }
extern "C" const char* __lsan_default_suppressions() { return "leak:libdbus\nleak:_dri.so\nleak:libEGL\nleak:libGLX\n"; }
