namespace VelMora.Extensions;

/// <summary>Finds parts of a model by name.</summary>
public static class TransformExtensions
{
    /// <summary>The last match in the tree wins; nodes below a match are not searched. Without a match, the reference is unchanged.</summary>
    public static void FindTransformContainingName(string transformName,
        Node currentTransform, ref Node? toAssignTransform, bool exactMatch = false, bool ignoreCase = false)
    {
        if (Matches(currentTransform.Name, transformName, exactMatch, ignoreCase, trims: true))
        {
            toAssignTransform = currentTransform;
            return;
        }
        foreach (var child in currentTransform.Children) FindTransformContainingName(transformName, child, ref toAssignTransform, exactMatch, ignoreCase);
    }

    public static Node? FindTransform(this Node root, string name, bool exactMatch = true, bool ignoreCase = false)
    {
        Node? found = null;
        FindTransformContainingName(name, root, ref found, exactMatch, ignoreCase);
        return found;
    }

    public static void FindAllTransformsContainingName(string transformName,
        Node currentTransform, ref List<Node>? transformList, bool exactMatch = false, bool ignoreCase = false)
    {
        if (Matches(currentTransform.Name, transformName, exactMatch, ignoreCase, trims: false)) (transformList ??= []).Add(currentTransform);
        foreach (var child in currentTransform.Children) FindAllTransformsContainingName(transformName, child, ref transformList, exactMatch, ignoreCase);
    }

    public static void FindChildByName(Node node, ref List<Node> result, string name)
    {
        if (node.Name.Contains(name, StringComparison.Ordinal) && node.Name.Contains("_child", StringComparison.Ordinal)) result.Add(node);
        foreach (var child in node.Children) FindChildByName(child, ref result, name);
    }

    static bool Matches(string name, string wanted, bool exactMatch, bool ignoreCase, bool trims)
    {
        var comparison = ignoreCase ? StringComparison.OrdinalIgnoreCase : StringComparison.Ordinal;
        if (!exactMatch) return name.Contains(wanted, comparison);
        return trims ? name.AsSpan().Trim().Equals(wanted.AsSpan().Trim(), comparison) : name.Equals(wanted, comparison);
    }
}
