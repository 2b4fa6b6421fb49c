using System.Security.Cryptography;
using System.Text;
using Vorel.Configurations.Filtering;
using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>Reads the data server's responses. Only content signed by the server is accepted.</summary>
public partial class DataServerClient
{
    public static class ResponseKeys
    {
        public const string Location = "IPLocationInfo";
        public const string CountryCode = "country_iso_code";
        public const string RegionCode = "subdivision_1_name";
    }

    void ParseData(string text)
    {
        _isProcessingQueue = true;
        try
        {
            if (text.TableFromJson() is not { } response || KeysFromJsonData(response) is not { } keys)
            {
                HandleSendingError(DataServerRequestError.ServerError, "DataServerClient: Invalid data received from server");
                return;
            }
            ReadLocale(response);
            foreach (string key in keys.OfType<string>())
            {
                if (!_requests.TryGetValue(key, out var request)) continue;
                try
                {
                    HandleResponse(request, response[key]);
                }
                catch (Exception error)
                {
                    Log.Error(error);                                // the other keys still get their answers
                }
            }
        }
        finally
        {
            _isProcessingQueue = false;
        }
    }

    void HandleResponse(DataServerRequest request, object? content)
    {
        string key = request.Key;
        if (content is string text)
        {
            if (text == $"{HashKey}:{HashSameKey}") Accept(request, Cache.Read(key));
            else if (VerifyData(text))
            {
                if (request.WriteToDisk) Cache.Write(key, text);
                if (request.RequestCallback != null) Accept(request, text);
            }
            else request.SetError(DataServerRequestError.VerificationError, "DataServerClient: Could not verify data for Key: " + key);
        }
        else if (GetRequestError(content as Hashtable) is { Length: > 0 } error) request.SetError(DataServerRequestError.Invalid, error);

        request.IsGdprComplianceRequired = IsGdprComplianceRequired(key);
        CompleteRequest(request);
    }

    static void Accept(DataServerRequest request, string data)
    {
        request.Data = data;
        request.SetError(DataServerRequestError.Ok, "");
    }

    static void ReadLocale(Hashtable response)
    {
        var location = response[ResponseKeys.Location] as Hashtable;
        string? country = (location != null ? location[ResponseKeys.CountryCode] : response[ClientCountryCodeKey]) as string;
        if (string.IsNullOrEmpty(country)) return;
        Locale.SetCountryCode(country);
        Locale.SetRegionCode(location?[ResponseKeys.RegionCode] as string);
        LocaleUpdated?.Invoke(Locale);
    }

    public static ArrayList? KeysFromJsonData(Hashtable response) =>
        response[QueryKey] is Hashtable query ? query[ParameterKeys.QueryParameterKey] as ArrayList ?? [] : null;

    public static string? RequestIdFromJsonData(Hashtable response) =>
        response[QueryKey] is Hashtable query ? StringForKeyInJson(ParameterKeys.RequestIDKey, query) : null;

    public static string? GetRequestError(Hashtable? content) => content?[ErrorKey] as string;
    public static string? StringForKeyInJson(string key, Hashtable table) => table[key]?.ToString();
    public static string? RequestHash(Hashtable content) => StringForKeyInJson(HashKey, content);
    public static bool DoesRequestHashMatch(Hashtable content) => RequestHash(content) == HashSameKey;

    /// <summary>Verifies a payload, which is the JSON text, a zero character and the signature.</summary>
    public static bool VerifyData(string? payload)
    {
        if (payload?.Split('\0') is not [var json, var signature]) return false;
        byte[] bytes = new byte[signature.Length];
        return Convert.TryFromBase64String(signature, bytes, out int length) &&
               Verifier.VerifyData(Encoding.ASCII.GetBytes(json), bytes.AsSpan(0, length), HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
    }

    /// <summary>Checks the current country. Earlier ones count only if the cache has files for this key outside its version folders.</summary>
    public static bool IsGdprComplianceRequired(string key)
    {
        var codes = Cache.GetUsedCountryCodes(key);
        if (!codes.Contains(Locale.CountryCode)) codes.Add(Locale.CountryCode);
        return DataServerClientLocale.IsGdprComplianceRequired(codes) || Locale.CountryCode == CountryCodes.Unknown;
    }
}
