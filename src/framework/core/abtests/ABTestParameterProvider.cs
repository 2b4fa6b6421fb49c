using Vorel.Configurations;

namespace Vorel.ABTesting.Configurations;

/// <summary>Adds the player's data and group to every request to the data server.</summary>
public class ABTestParameterProvider : IParameterProvider
{
    public string Key => "ab";
    public string Value => ABTest.ParameterUriContent(false, false);
}
