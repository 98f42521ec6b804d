/*
 * Adds five types, for sounds, interface text and file tags, to the list that the caller passes
 * in.
 */
#include "media/classes.h"

#include "media/remote_tags.h"
#include "media/rtl_text.h"
#include "media/shown_sound.h"
#include "media/sound_manager.h"

void AddMediaClasses(engine::Classes& classes) {
  classes.Add<AutoDespawnSound>();
  classes.Add<IAMazonS3Manager>();
  classes.Add<RtlText>();
  classes.Add<ShownSound>();
  classes.Add<SoundManager>();
}
