/*
 * Encodes one channel of samples in memory and returns the whole Ogg stream as a string of bytes.
 * Samples go into the encoder's buffer, come out as blocks, turn into packets and then into pages,
 * and the pages are appended one after another. The three header packets go through the same
 * stream first, because a decoder can't read any audio without them.
 */
#include "testing/vorbis_file.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>

namespace engine {
namespace {

void Append(std::string& file, const ogg_page& page) {
  file.append(reinterpret_cast<const char*>(page.header), std::size_t(page.header_len));
  file.append(reinterpret_cast<const char*>(page.body), std::size_t(page.body_len));
}

}  // namespace

std::string VorbisFile(const std::vector<float>& samples, int rate,
                       const std::map<std::string, std::string>& comments) {
  vorbis_info info;
  vorbis_info_init(&info);
  vorbis_encode_init_vbr(&info, 1, rate, 0.3f);
  vorbis_comment comment;
  vorbis_comment_init(&comment);
  for (const auto& [name, text] : comments) vorbis_comment_add_tag(&comment, name.c_str(), text.c_str());
  vorbis_dsp_state encoder;
  vorbis_analysis_init(&encoder, &info);
  vorbis_block block;
  vorbis_block_init(&encoder, &block);
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);

  std::string file;
  ogg_page page;
  ogg_packet packets[3];
  vorbis_analysis_headerout(&encoder, &comment, &packets[0], &packets[1], &packets[2]);
  // The flush after these closes the page early, as Vorbis wants its audio to begin on a new page.
  for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
  while (ogg_stream_flush(&stream, &page)) Append(file, page);

  std::ranges::copy(samples, vorbis_analysis_buffer(&encoder, int(samples.size()))[0]);
  vorbis_analysis_wrote(&encoder, int(samples.size()));
  // A count of zero tells the encoder that the input has ended. Without it the last samples would
  // wait inside for more.
  vorbis_analysis_wrote(&encoder, 0);
  while (vorbis_analysis_blockout(&encoder, &block) == 1) {
    vorbis_analysis(&block, nullptr);
    vorbis_bitrate_addblock(&block);
    while (vorbis_bitrate_flushpacket(&encoder, &packets[0])) ogg_stream_packetin(&stream, &packets[0]);
  }
  while (ogg_stream_flush(&stream, &page)) Append(file, page);

  // Taken down in the reverse order of the setup: the block leans on the encoder, and the encoder
  // on the info.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&encoder);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return file;
}

}  // namespace engine
