/*
 * Registers the components AdFilm and AdVedioCallBack with the engine's class list.
 */
#include "ads/classes.h"

#include "ads/ad_film.h"
#include "ads/ad_video_callback.h"

void AddAdClasses(engine::Classes& classes) {
  classes.Add<AdFilm>();
  classes.Add<AdVedioCallBack>();
}
