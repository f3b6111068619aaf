#include "core/coding/aes.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <memory>
#include <utility>

#include "engine/base/error.h"

namespace game {
namespace {

constexpr std::size_t BLOCK = 16;

// These are build settings (CMakeLists.txt); existing saves can only be read with the values that they were written
// with.
constexpr std::string_view salt = HOUSE_SAVE_SALT;
constexpr std::string_view initialisation_vector = HOUSE_SAVE_VECTOR;
static_assert(salt.size() == BLOCK && initialisation_vector.size() == BLOCK);

// Closing closes a stream when the work on it ends, in whichever way.
class Closing {
 public:
  explicit Closing(Stream& stream) : stream(&stream) {}
  ~Closing() {
    if (!stream) return;
    try {
      stream->Close();
    } catch (const Error&) {
      // Another failure is on its way to the caller already.
    }
  }
  void close() { std::exchange(stream, nullptr)->Close(); }

 private:
  Stream* stream;
};

class Cipher {
 public:
  Cipher(std::string_view password, bool encrypting) : context_(EVP_CIPHER_CTX_new()) {
    unsigned char key[AES::KeyLength / 8];
    check(PKCS5_PBKDF2_HMAC_SHA1(password.data(), int(password.size()), bytes(salt), int(salt.size()), 1000, sizeof key,
                                 key));
    check(EVP_CipherInit_ex(context_.get(), EVP_aes_128_cbc(), nullptr, key, bytes(initialisation_vector), encrypting));
    check(EVP_CIPHER_CTX_set_padding(context_.get(), 0));
  }

  // The library's data for this thread goes with the cipher: a worker may outlive the library.
  ~Cipher() { OPENSSL_thread_stop(); }

  void run(std::string_view input, Stream& output) {
    unsigned char buffer[8192 + BLOCK];
    int size = 0;
    check(EVP_CipherUpdate(context_.get(), buffer, &size, bytes(input), int(input.size())));
    output.Write({reinterpret_cast<char*>(buffer), std::size_t(size)});
  }

 private:
  static const unsigned char* bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  }
  static void check(int done) {
    if (done != 1) throw Error("the cipher failed");
  }

  std::unique_ptr<EVP_CIPHER_CTX, decltype([](EVP_CIPHER_CTX* context) { EVP_CIPHER_CTX_free(context); })> context_;
};

std::int32_t RunThrough(Cipher& cipher, Stream& input, Stream& output) {
  char buffer[8192];
  std::int32_t total = 0;
  while (const std::size_t count = input.Read(buffer, sizeof buffer)) {
    cipher.run({buffer, count}, output);
    total += std::int32_t(count);
  }
  return total;
}

}  // namespace

std::int32_t AES::Encrypt(Stream& input, Stream& output, std::string_view password) {
  Closing closing(output);
  Cipher cipher(password, true);
  const std::int32_t total = RunThrough(cipher, input, output);
  if (const std::size_t rest = total % BLOCK) cipher.run(std::string(BLOCK - rest, '\0'), output);
  closing.close();
  return total;
}

std::int32_t AES::Decrypt(Stream& input, Stream& output, std::string_view password) {
  Closing closing(input);
  Cipher cipher(password, false);
  const std::int32_t total = RunThrough(cipher, input, output);
  if (total % BLOCK != 0) throw Error("the cipher text is cut off");
  closing.close();
  return total;
}

}  // namespace game
