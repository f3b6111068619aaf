/*
 * Checks Base64, LZ4 blocks and AES by going there and back, and then by giving each of them input
 * that is damaged or made for another password.
 */
#include <gtest/gtest.h>

#include "core/coding/aes.h"
#include "core/coding/base64.h"
#include "core/coding/lz4_block.h"
#include "engine/base/error.h"

namespace game {
namespace {

TEST(Base64, GoesBothWays) {
  for (const auto& [bytes, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  EXPECT_EQ(FromBase64(" Zm\r\n9v\tYg = ="), "foob");
}

TEST(Base64, RefusesOtherTexts) {
  // "Zg" and "Zg=" stop inside a group, "=" and "Z===" pad too early, and "Zg==Zg==" and "Zg==="
  // go on after the padding.
  for (const char* text : {"Zg", "Zg=", "Zg==Zg==", "=", "Z===", "Zm9v!", "Zg==="})
    EXPECT_FALSE(FromBase64(text)) << text;
}

TEST(Lz4Block, GoesBothWaysWhateverSizeIsExpected) {
  std::string bytes;
  // The comparison is 0 except at every thousandth place, so nearly all letters are "a" and the
  // block comes out small.
  for (int i = 0; i < 20000; ++i) bytes += char('a' + i % 7 * (i % 1000 == 0));
  const std::string block = ToLz4(bytes);
  // An expected size of 10 is too little and makes FromLz4 grow its room to 104, then 480 and so
  // on, while SIZE_MAX is cut to its upper limit.
  for (std::size_t expected : {std::size_t{0}, bytes.size(), std::size_t{10}, SIZE_MAX})
    EXPECT_EQ(FromLz4(block, expected), bytes);
  EXPECT_EQ(FromLz4(ToLz4("")), "");
  EXPECT_FALSE(FromLz4("no block at all"));
  EXPECT_FALSE(FromLz4(block.substr(0, block.size() / 2), SIZE_MAX));
}

TEST(Aes, FillsTheLastBlockWithZeroBytes) {
  // 17 bytes need 15 zero bytes to reach 32, and 9000 need 8; 0 and 16 are whole blocks already
  // and get none.
  for (const auto& [plain, ciphered] : {std::pair{0, 0}, {16, 16}, {17, 32}, {9000, 9008}}) {
    const std::string bytes(std::size_t(plain), 'x');
    MemoryStream input(bytes), secret, output;
    EXPECT_EQ(AES::Encrypt(input, secret, "password"), plain);
    EXPECT_EQ(secret.Length(), ciphered);
    secret.SetPosition(0);
    EXPECT_EQ(AES::Decrypt(secret, output, "password"), ciphered);
    EXPECT_EQ(output.Bytes(), bytes + std::string(std::size_t(ciphered - plain), '\0'));
  }
}

TEST(Aes, AWrongPasswordGivesGarbageAndACutTextAnError) {
  MemoryStream input(std::string(32, 'x')), secret, output;
  AES::Encrypt(input, secret, "password");
  EXPECT_EQ(secret.Bytes().find('x'), std::string::npos);
  secret.SetPosition(0);
  EXPECT_EQ(AES::Decrypt(secret, output, "passwort"), 32);
  EXPECT_NE(output.Bytes(), input.Bytes());
  // 20 bytes are one block and 4 bytes more, and that remainder makes Decrypt throw.
  MemoryStream cut(std::string(secret.Bytes().substr(0, 20)));
  EXPECT_THROW(AES::Decrypt(cut, output, "password"), Error);
}

}  // namespace
}  // namespace game
