// Languages, regions and scripts by their standard codes. A value equals another if any of the codes it has matches:
// a parsed "es" equals Spanish in the reference table, which has three codes.
using static Vorel.Localization.Locales.LanguageCodes;
using static Vorel.Localization.Locales.RegionCodes;
using static Vorel.Localization.Locales.ScriptCodes;

namespace Vorel.Localization.Locales;

[Record]
public struct Language : IEquatable<Language>
{
    [Stored] public string? _name;
    [Stored] public ISO6391.Alpha2 _alpha2;
    [Stored] public ISO6392.Alpha3B _alpha3B;
    [Stored] public ISO6392.Alpha3T _alpha3T;

    public Language(ISO6391.Alpha2 alpha2, ISO6392.Alpha3B alpha3B = 0, ISO6392.Alpha3T alpha3T = 0, string? name = null)
    {
        if (alpha2 == 0 && alpha3B == 0 && alpha3T == 0) throw new ArgumentException("A language needs a code.");
        (_name, _alpha2, _alpha3B, _alpha3T) = (name, alpha2, alpha3B, alpha3T);
    }

    public string? Name { readonly get => _name; set => _name = value; }
    public ISO6391.Alpha2 Alpha2 { readonly get => _alpha2; set => _alpha2 = value; }
    public ISO6392.Alpha3B Alpha3B { readonly get => _alpha3B; set => _alpha3B = value; }
    public ISO6392.Alpha3T Alpha3T { readonly get => _alpha3T; set => _alpha3T = value; }

    public readonly bool Equals(Language other)
    {
        if (_alpha2 == 0 && _alpha3B == 0 && _alpha3T == 0) return other._alpha2 == 0 && other._alpha3B == 0 && other._alpha3T == 0;
        return (_alpha2 != 0 && _alpha2 == other._alpha2) || (_alpha3B != 0 && _alpha3B == other._alpha3B) || (_alpha3T != 0 && _alpha3T == other._alpha3T);
    }

    public override readonly bool Equals(object? obj) => obj is Language other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(_name, _alpha2, _alpha3B, _alpha3T);
    public static bool operator ==(Language a, Language b) => a.Equals(b);
    public static bool operator !=(Language a, Language b) => !a.Equals(b);

    /// <summary>"en", "haw"</summary>
    public readonly string? GetTag() =>
        (_alpha2 != 0 ? _alpha2.ToString() : _alpha3B != 0 ? _alpha3B.ToString() : _alpha3T != 0 ? _alpha3T.ToString() : null)?.ToLowerInvariant();

    public override readonly string ToString() => $"{nameof(Language)} (Alpha2={_alpha2}, Alpha3B={_alpha3B}, Alpha3T={_alpha3T}, Name=\"{_name}\")";
}

[Record]
public struct Region(ISO31662.Alpha2 alpha2, ISO31662.Alpha3 alpha3 = 0, Unm49.Numeric numeric = 0, string? name = null) : IEquatable<Region>
{
    [Stored] public string? _name = name;
    [Stored] public ISO31662.Alpha2 _alpha2 = alpha2;
    [Stored] public ISO31662.Alpha3 _alpha3 = alpha3;
    [Stored] public Unm49.Numeric _numeric = numeric;

    public string? Name { readonly get => _name; set => _name = value; }
    public ISO31662.Alpha2 Alpha2 { readonly get => _alpha2; set => _alpha2 = value; }
    public ISO31662.Alpha3 Alpha3 { readonly get => _alpha3; set => _alpha3 = value; }
    public Unm49.Numeric Numeric { readonly get => _numeric; set => _numeric = value; }

    internal readonly bool IsNone => _alpha2 == 0 && _alpha3 == 0 && _numeric == 0;

    public readonly bool Equals(Region other)
    {
        if (IsNone) return other.IsNone;
        return (_alpha2 != 0 && _alpha2 == other._alpha2) || (_alpha3 != 0 && _alpha3 == other._alpha3) || (_numeric != 0 && _numeric == other._numeric);
    }

    public override readonly bool Equals(object? obj) => obj is Region other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(_name, _alpha2, _alpha3, _numeric);
    public static bool operator ==(Region a, Region b) => a.Equals(b);
    public static bool operator !=(Region a, Region b) => !a.Equals(b);

    /// <summary>"US", "419"</summary>
    public readonly string? GetTag() =>
        _alpha2 != 0 ? _alpha2.ToString() : _alpha3 != 0 ? _alpha3.ToString() : _numeric != 0 ? _numeric.ToString().Trim('_') : null;

    public override readonly string ToString() => $"{nameof(Region)} (Alpha2={_alpha2}, Alpha3={_alpha3}, Name=\"{_name}\", Numeric={_numeric})";
}

[Record]
public struct Script(ISO15924.Alpha4 alpha4, string? name = null) : IEquatable<Script>
{
    [Stored] public string? _name = name;
    [Stored] public ISO15924.Alpha4 _alpha4 = alpha4;

    public string? Name { readonly get => _name; set => _name = value; }
    public ISO15924.Alpha4 Alpha4 { readonly get => _alpha4; set => _alpha4 = value; }

    public readonly bool Equals(Script other) => _alpha4 == other._alpha4;
    public override readonly bool Equals(object? obj) => obj is Script other && Equals(other);
    public override readonly int GetHashCode() => (int)_alpha4;
    public static bool operator ==(Script a, Script b) => a.Equals(b);
    public static bool operator !=(Script a, Script b) => !a.Equals(b);

    /// <summary>"Hans"</summary>
    public readonly string? GetTag()
    {
        if (_alpha4 == 0) return null;
        string name = _alpha4.ToString();
        return name[0] + name[1..].ToLowerInvariant();
    }

    public override readonly string ToString() => $"{nameof(Script)} (Alpha4={_alpha4}, Name=\"{_name}\")";
}
