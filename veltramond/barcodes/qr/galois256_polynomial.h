#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace veltramond::barcodes {

class Galois256Polynomial;

/// A field of 256 elements, which are added by exclusive or. The polynomial that it is made from, one bit for each power,
/// says how they are multiplied. Polynomials refer to their field; two fields are never the same.
class Galois256PrimePolynomial {
public:
    explicit Galois256PrimePolynomial(int primePolynomial);
    Galois256PrimePolynomial(const Galois256PrimePolynomial&) = delete;

    uint8_t Multiply(uint8_t left, uint8_t right) const;
    /// A power of the element 2. All elements but 0 are one: the exponents 0 to 254, after which they begin again.
    uint8_t GetCoefficient(int exponent) const;
    int GetExponent(int coefficient) const;
    /// What gives 1 when it is multiplied by the element, which is not 0.
    uint8_t GetInverseCoefficient(int coefficient) const;

    Galois256Polynomial Zero() const;
    Galois256Polynomial CreateMonomial(int degree, uint8_t coefficient) const;

private:
    std::array<uint8_t, 256> exponentToCoefficient{};
    std::array<uint8_t, 256> coefficientToExponent{};
};

/// A polynomial whose coefficients are elements of a field: what error correction computes with. Never changes. Operands
/// from different fields are an ArgumentException.
class Galois256Polynomial {
public:
    /// The highest power comes first. Zeros in front do not count.
    Galois256Polynomial(const Galois256PrimePolynomial& prime, std::vector<uint8_t> coefficients);

    /// A single 0 for the zero polynomial.
    const std::vector<uint8_t>& Coefficients() const { return coefficients; }
    int Degree() const { return static_cast<int>(coefficients.size()) - 1; }
    bool IsZero() const { return coefficients.front() == 0; }

    /// The sum, which is the difference too.
    friend Galois256Polynomial operator^(const Galois256Polynomial& left, const Galois256Polynomial& right);
    friend Galois256Polynomial operator*(const Galois256Polynomial& left, const Galois256Polynomial& right);
    /// The remainder of a division.
    friend Galois256Polynomial operator%(const Galois256Polynomial& dividend, const Galois256Polynomial& divisor);
    Galois256Polynomial MultiplyByMonomial(int degree, uint8_t coefficient) const;

    /// Such as "x^2 + a^25x + a^1", where a is the element 2.
    std::u16string ToString() const;

private:
    void CheckField(const Galois256Polynomial& other) const;

    const Galois256PrimePolynomial* prime;
    std::vector<uint8_t> coefficients;
};

}  // namespace veltramond::barcodes
