using Vorel.Saving;

namespace Vorel.AgeGates;

/// <summary>The year of birth that a player entered.</summary>
public class UserInfo
{
    public static class SaveManagerKeys
    {
        public const string BirthYear = "BIRTHYEAR";
    }

    public int AdulthoodAge { get; set; }
    public int BirthYear { get; set; }
    public int Age => GetAgeInYears(BirthYear);
    public bool IsUnderage => AdulthoodAge < 1 || Age < 1 || Age < AdulthoodAge;

    public void Load(SaveManager manager)
    {
        ArgumentNullException.ThrowIfNull(manager);
        BirthYear = manager.Load(SaveManagerKeys.BirthYear, 0);
    }

    public void Save(SaveManager manager)
    {
        ArgumentNullException.ThrowIfNull(manager);
        manager.Save(SaveManagerKeys.BirthYear, BirthYear, true);
    }

    public static int GetAgeInYears(int birthYear)
    {
        if (birthYear < 0) throw new ArgumentOutOfRangeException(nameof(birthYear), "birthYear cannot be negative.");
        return Math.Max(0, Time.Local.Year - birthYear);
    }
}
