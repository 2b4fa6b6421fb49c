namespace Vorel.Saving.Exceptions;

/// <summary>Thrown if a file's signature does not match its content, which was probably changed outside the program.</summary>
public class InvalidSignatureException(byte[]? signature, byte[]? expected, string? signedData) : Exception
{
    public byte[]? ExpectedSignature { get; set; } = expected;       // found in the file
    public byte[]? Signature { get; set; } = signature;              // computed from the content
    public string? SignedData { get; set; } = signedData;

    public override string ToString() =>
        $"Signature=\"{Text(Signature)}\", Expected=\"{Text(ExpectedSignature)}\", SignedData=\"{SignedData}\"";

    static string Text(byte[]? signature) => signature == null ? "" : Convert.ToBase64String(signature);
}
