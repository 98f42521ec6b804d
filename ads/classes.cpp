#include "ads/classes.h"

#include "ads/ad_film.h"

void AddAdClasses(engine::Classes& classes) { classes.Add<AdFilm>(); }
