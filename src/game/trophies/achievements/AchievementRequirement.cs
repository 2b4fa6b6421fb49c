using System.Xml.Linq;

namespace Vorel.Achievements;

/// <summary>A condition of an achievement. Whether it is met is not saved.</summary>
public class AchievementRequirement
{
    public const string TypeGenericAttribute = "type", ValueAttribute = "value", IconPathAttribute = "iconPath";

    /// <summary>Types that a file may use.</summary>
    public static readonly Dictionary<string, Func<XElement, AchievementRequirement>> Factories = new()
    {
        ["Vorel.Achievements.AchievementRequirement"] = element => new(element),
    };

    public AchievementRequirement(XElement requirementElement) => LoadRequirementAttributes(requirementElement);

    public string Type { get; set; } = "";
    public string Value { get; set; } = "";
    public string IconPath { get; set; } = "";
    public bool IsCompleted { get; set; }

    protected virtual void LoadRequirementAttributes(XElement requirementElement)
    {
        Type = AchievementXml.GetAttribute(requirementElement, TypeGenericAttribute);
        Value = AchievementXml.GetAttribute(requirementElement, ValueAttribute);
        IconPath = AchievementXml.GetAttribute(requirementElement, IconPathAttribute);
    }

    internal static AchievementRequirement? Create(XElement element)
    {
        if (AchievementXml.FindFactory(element, Factories, "Vorel.Achievements.AchievementRequirement", out string typeName) is { } factory) return factory(element);
        Log.Error("Requirement of type : " + typeName + " could not be instantiated");
        return null;
    }
}

static class AchievementXml
{
    public static string GetAttribute(XElement element, string attribute) => element.Attribute(attribute)?.Value ?? "";

    /// <summary>Types are looked up in a table: a file must not be able to choose any class of the program.</summary>
    public static Func<XElement, T>? FindFactory<T>(XElement element, Dictionary<string, Func<XElement, T>> factories, string defaultType, out string typeName)
    {
        typeName = element.Attribute(Achievement.ClassTypeGenericAttribute)?.Value ?? defaultType;
        return factories.GetValueOrDefault(typeName);
    }
}
