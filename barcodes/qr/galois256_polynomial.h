#pragma once

#include <cstdint>
#include <vector>

namespace veltramond::barcodes {

/// A polynomial whose coefficients are bytes, added by exclusive or and multiplied modulo x^8 + x^4 + x^3 + x^2 + 1: what
/// the error correction of QR codes computes with. Never changes.
class Galois256Polynomial {
public:
    /// The highest power comes first. Zeros in front do not count.
    explicit Galois256Polynomial(std::vector<uint8_t> coefficients);

    const std::vector<uint8_t>& Coefficients() const { return coefficients; }
    friend Galois256Polynomial operator*(const Galois256Polynomial& left, const Galois256Polynomial& right);
    /// The remainder of a division by a polynomial that begins with 1.
    friend Galois256Polynomial operator%(const Galois256Polynomial& dividend, const Galois256Polynomial& divisor);

    /// A power of the element 2. All but 0 are one, the exponents 0 to 254.
    static uint8_t Power(int exponent);
    static uint8_t Multiply(uint8_t left, uint8_t right);

private:
    std::vector<uint8_t> coefficients;  // none for 0
};

}  // namespace veltramond::barcodes
