// The one place that knows FFmpeg: a module of its own, see film.h.
#include "engine/video/film.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <stdexcept>

#include "engine/memory_file.h"

namespace engine {
namespace {

constexpr int kMostSide = 4096;
constexpr double kLongest = 600;  // seconds; the whole sound is held in memory

// FFmpeg's free functions take the address of a pointer and clear it. This fits them to
// unique_ptr, whose deleter gets the pointer by value.
template <class T, void (*free)(T**)>
struct Freed {
  void operator()(T* thing) const { free(&thing); }
};
template <class T, void (*free)(T**)>
using Held = std::unique_ptr<T, Freed<T, free>>;

// Reads one track with a file position of its own. Bytes go from `file` through `io` to `format`,
// which cuts them into packets; `codec` turns these into frames, and the scaler or resampler gives
// them their final form. `io` keeps the address of `file`, so the object must stay where it is.
class TrackReader : public Film {
 public:
  explicit TrackReader(const std::string& bytes) : file{bytes} {}
  ~TrackReader() override {
    // The format goes first, as it still refers to `io`, which it leaves to its owner. The buffer
    // is taken from `io` because FFmpeg may have replaced the one it was given. What a failed Open
    // left null is skipped by these calls.
    avformat_close_input(&format);
    if (io) av_freep(&io->buffer);
    avio_context_free(&io);
    sws_freeContext(scaler);
  }
  int Width() const override { return stream->codecpar->width; }
  int Height() const override { return stream->codecpar->height; }
  double Length() const override;
  bool ReadPicture(double time, std::vector<uint32_t>& pixels) override;
  bool ReadSound(double seconds, std::vector<int16_t>& samples) override;

  void Open(Track track);  // or throws

 private:
  void Open(AVMediaType type);
  bool NextFrame();  // into `frame`; false at the end

  static int Read(void* bytes, uint8_t* to, int size) {
    int length = int(static_cast<MemoryFile*>(bytes)->Read(to, size_t(size)));
    // FFmpeg wants the end as a code of its own, not as a length of 0.
    return length ? length : AVERROR_EOF;
  }
  static int64_t Seek(void* bytes, int64_t offset, int from) {
    auto& file = *static_cast<MemoryFile*>(bytes);
    // A question for the size, which must not move the position.
    if (from == AVSEEK_SIZE) return int64_t(file.bytes.size());
    return file.Seek(offset, from & ~AVSEEK_FORCE) ? int64_t(file.at) : -1;
  }

  MemoryFile file;
  AVIOContext* io = nullptr;
  AVFormatContext* format = nullptr;
  AVStream* stream = nullptr;
  Held<AVCodecContext, avcodec_free_context> codec;
  Held<AVPacket, av_packet_free> packet{av_packet_alloc()};
  Held<AVFrame, av_frame_free> frame{av_frame_alloc()}, shown{av_frame_alloc()};  // the next one, and the one before
  // Drained: the file has given its last packet and the decoder has been told. Ended: no further
  // frame comes out of the decoder either.
  bool drained = false, ended = false;
  SwsContext* scaler = nullptr;
  Held<SwrContext, swr_free> resampler;  // for sound that is like its first piece
  int sampleForm = 0, channels = 0, rate = 0;
};

void TrackReader::Open(AVMediaType type) {
  av_log_set_level(AV_LOG_QUIET);
  constexpr int kBuffer = 16384;
  io = avio_alloc_context(static_cast<uint8_t*>(av_malloc(kBuffer)), kBuffer, 0, &file, Read, nullptr, Seek);
  format = avformat_alloc_context();
  format->pb = io;
  // Nothing but MP4: other forms can name files and addresses that would be opened too.
  const AVInputFormat* form = av_find_input_format("mp4");
  // A failed avformat_open_input frees the context and clears `format`, so the destructor does not
  // free it twice.
  if (!form || avformat_open_input(&format, nullptr, form, nullptr) || avformat_find_stream_info(format, nullptr) < 0) {
    throw std::runtime_error("not a film");
  }
  const AVCodec* decoder = nullptr;
  int index = av_find_best_stream(format, type, -1, -1, &decoder, 0);
  if (index < 0) throw std::runtime_error(type == AVMEDIA_TYPE_VIDEO ? "a film without pictures" : "a silent film");
  // The demuxer can then skip the packets of the other tracks.
  for (unsigned i = 0; i < format->nb_streams; ++i) format->streams[i]->discard = AVDISCARD_ALL;
  stream = format->streams[index];
  stream->discard = AVDISCARD_DEFAULT;
  const AVCodecParameters& about = *stream->codecpar;
  if (about.width > kMostSide || about.height > kMostSide) throw std::runtime_error("a film larger than 4096 pixels");
  codec.reset(avcodec_alloc_context3(decoder));
  // The check above sees only the size that the file states; this one, 16,777,216 pixels, also
  // holds for what the decoder meets in the stream.
  codec->max_pixels = int64_t(kMostSide) * kMostSide;
  codec->thread_count = 2;  // pictures are decoded ahead, beside the main thread
  if (avcodec_parameters_to_context(codec.get(), &about) < 0 || avcodec_open2(codec.get(), decoder, nullptr)) {
    throw std::runtime_error("a film in a form that is not understood");
  }
}

// Asks the decoder first and feeds it a packet only when it wants more, so it has room for each
// one. At the end of the file an empty packet makes it give out the frames it still holds back. A
// read error counts as the end, and once ended it stays so.
bool TrackReader::NextFrame() {
  while (!ended) {
    int result = avcodec_receive_frame(codec.get(), frame.get());
    if (result == 0) return true;
    if (result != AVERROR(EAGAIN) || drained) break;
    result = av_read_frame(format, packet.get());
    if (result < 0) {
      drained = true;
      avcodec_send_packet(codec.get(), nullptr);
    } else {
      if (packet->stream_index == stream->index)
        avcodec_send_packet(codec.get(), packet.get());  // a bad one is left out
      av_packet_unref(packet.get());
    }
  }
  ended = true;
  return false;
}

void TrackReader::Open(Track track) {
  Open(track == Track::Pictures ? AVMEDIA_TYPE_VIDEO : AVMEDIA_TYPE_AUDIO);
  if (track == Track::Pictures) {
    if (Width() < 1 || Height() < 1) throw std::runtime_error("a film without pictures");
    // Put as a negation so that a length that is not a number is refused too. An unknown one comes
    // out negative.
    if (!(Length() > 0 && Length() <= kLongest))
      throw std::runtime_error("a film without a length, or one of more than ten minutes");
  }
}
double TrackReader::Length() const {
  // In ticks of the track: 90000 of 1/15000 second are 6 seconds. The container's length, in
  // microseconds, stands in if the track states none.
  if (stream->duration != AV_NOPTS_VALUE) return double(stream->duration) * av_q2d(stream->time_base);
  return double(format->duration) / AV_TIME_BASE;
}

bool TrackReader::ReadPicture(double time, std::vector<uint32_t>& pixels) {
  // `frame` is the first whose time has not come yet.
  auto due = [&] {
    int64_t at = frame->best_effort_timestamp;
    int64_t start = stream->start_time == AV_NOPTS_VALUE ? 0 : stream->start_time;
    // Times count from the track's start. The small allowance keeps rounding from showing a frame
    // one call late.
    return double(at == AV_NOPTS_VALUE ? 0 : at - start) * av_q2d(stream->time_base) <= time + 1e-4;
  };
  bool moved = false;
  if (!frame->data[0] && !NextFrame()) return false;
  while (frame->data[0] && due()) {
    av_frame_unref(shown.get());
    av_frame_move_ref(shown.get(), frame.get());
    moved = true;
    // At the end of the track the frame just moved to `shown` is still converted.
    if (!NextFrame()) break;
  }
  if (!moved) return false;
  const AVFrame& from = *shown;
  int width = Width(), height = Height();
  // Made anew only when the frames change in size or form; the result keeps the size of the track.
  scaler = sws_getCachedContext(scaler, from.width, from.height, AVPixelFormat(from.format), width, height,
                                AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
  if (!scaler) return false;
  pixels.resize(size_t(width) * size_t(height));
  uint8_t* to[] = {reinterpret_cast<uint8_t*>(pixels.data())};
  int row[] = {width * 4};
  sws_scale(scaler, from.data, from.linesize, 0, from.height, to, row);
  return true;
}

bool TrackReader::ReadSound(double seconds, std::vector<int16_t>& samples) {
  // Two values for each moment: 2 seconds ask for 176,400 more. The last frame may go beyond that.
  size_t enough = samples.size() + 2 * size_t(seconds * kRate);
  while (samples.size() < enough) {
    if (!NextFrame()) return false;
    if (!resampler) {
      AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
      SwrContext* made = nullptr;
      swr_alloc_set_opts2(&made, &stereo, AV_SAMPLE_FMT_S16, kRate, &frame->ch_layout, AVSampleFormat(frame->format),
                          frame->sample_rate, 0, nullptr);
      resampler.reset(made);
      if (!made || swr_init(made) < 0) return false;
      sampleForm = frame->format;
      channels = frame->ch_layout.nb_channels;
      rate = frame->sample_rate;
    }
    // Sound that changes its form, or has grown beyond ten minutes, ends here; what was appended
    // before stays.
    if (frame->format != sampleForm || frame->ch_layout.nb_channels != channels || frame->sample_rate != rate ||
        double(samples.size()) > 2 * kRate * kLongest) {
      return false;
    }
    // An upper bound, since the resampler may hold some back: 1024 at 48000 make about 941. Room
    // is made first, the address is taken after the resize, which can move the samples, and the
    // surplus is cut off.
    int room = swr_get_out_samples(resampler.get(), frame->nb_samples);
    size_t before = samples.size();
    samples.resize(before + 2 * size_t(std::max(room, 0)));
    auto* to = reinterpret_cast<uint8_t*>(samples.data() + before);
    int made =
        swr_convert(resampler.get(), &to, room, const_cast<const uint8_t**>(frame->extended_data), frame->nb_samples);
    samples.resize(before + 2 * size_t(std::max(made, 0)));
  }
  return true;
}

}  // namespace
}  // namespace engine

// C linkage keeps the name plain for dlsym. `file` holds the bytes, not a path. If Open throws,
// the reader is freed here; otherwise the caller owns it.
extern "C" engine::Film* OpenFilmTrack(const std::string& file, engine::Film::Track track) {
  auto film = std::make_unique<engine::TrackReader>(file);
  film->Open(track);
  return film.release();
}
