using Vorel.Attributes;
using Vorel.Patterns.Singleton;

namespace Vorel.Saving;

/// <summary>Salts for signatures and hashed names. Changing one makes every existing save unreadable.</summary>
[ResourcePath("Initialization/SavingSettings")]
public sealed class SavingSettings : ScriptableSingleton<SavingSettings>
{
    [Stored] public string _signaturePrefix = "q7Lw2ZtR9uXc4VbK";
    [Stored] public string _signatureSuffix = "Hn5Ey8GsD3pJ6MfA";
    [Stored] public string _preferencePrefix = "T4kQv9BxW2mRz7Cd";
    [Stored] public string _preferenceSuffix = "U6hPj3NyS8gLe5Fa";

    static SavingSettings? s_defaults;

    static SavingSettings() => Statics.OnReset(() => s_defaults = null);

    public static SavingSettings OrDefault => Instance ?? (s_defaults ??= new());
}
