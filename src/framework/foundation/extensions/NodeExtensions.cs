// Helpers for nodes and their transforms.

namespace Vorel.Extensions;

public static class GameObjectExtensions
{
    public static T GetOrAddComponent<T>(this Node self) where T : Component, new()
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        return self.GetOrAdd<T>();
    }

    public static void ReplaceShader(this Node self, Shader? originalShader, Shader? newShader)
    {
        if (newShader == null) return;                                                    // keep the material as it is if the shader is missing
        ForEachMaterial(self, material =>
        {
            if (material.Shader == originalShader) material.Shader = newShader;
        });
    }

    public static void ChangeShaderMainColor(this Node self, Color color) => ForEachMaterial(self, material =>
    {
        if (material.HasTint) material.Tint = color;
    });

    public static void ChangeShaderMainColorAlpha(this Node self, float alphaValue) => ForEachMaterial(self, material =>
    {
        if (material.HasTint) material.Tint = material.Tint with { A = alphaValue };
    });

    public static void ChangeShaderTextureAt(this Node self, string propertyName, Texture? tex) =>
        ForEachMaterial(self, material => material.Set(propertyName, tex));

    public static void ChangeLayersRecursively(this Node self, string layerName) => self.ChangeLayersRecursively(Layers.IndexOf(layerName));
    public static void ChangeLayersRecursively(this Node self, int layer) => self.SetLayer(layer, includeChildren: true);

    // Visits the objects' own materials, children first.
    static void ForEachMaterial(Node node, Action<Material> change)
    {
        foreach (var child in node.Children) ForEachMaterial(child, change);
        if (node.Get<Renderer>() is not { } renderer) return;
        foreach (var material in renderer.Materials)
            if (material != null) change(material);
    }
}

public static class ComponentExtensions
{
    public static Bounds GetCompositeRendererBounds(this Component self, bool includeChildren = true, bool includeInactive = false)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        var renderers = includeChildren ? self.Node.FindAll<Renderer>(includeInactive) : [.. self.Node.Components.OfType<Renderer>()];
        if (renderers.Length == 0) return default;
        // Start with the first box: the world origin is not part of the object.
        var bounds = renderers[0].Bounds;
        foreach (var renderer in renderers) bounds.Include(renderer.Bounds);
        return bounds;
    }
}

public static class TransformExtensions
{
    /// <summary>Returns "B/C" for A &gt; B &gt; C relative to A.</summary>
    public static string GetRelativePath(this Node self, Node? root = null)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        string path = self.Name;
        for (var node = self.Parent; node != null && node != root; node = node.Parent) path = node.Name + "/" + path;
        return path;
    }

    public static void SetLossyScale(this Node self, Vector3 lossyScale) => self.LocalScale = lossyScale * self.LocalScale / self.WorldScale;

    public static void ResetLocalValues(this Node self)
    {
        self.LocalScale = Vector3.One;
        self.LocalPosition = Vector3.Zero;
        self.LocalAngles = Vector3.Zero;
    }

    public static void SetIdentity(this Node self)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        self.LocalPosition = Vector3.Zero;
        self.LocalRotation = Quaternion.Identity;
        self.LocalScale = Vector3.One;
    }

    public static void FindChildrenByName(this Node self, List<Node> children, string name, bool ignoreCase = false)
    {
        if (self.Name.Contains(name, ignoreCase ? StringComparison.CurrentCultureIgnoreCase : StringComparison.CurrentCulture)) children.Add(self);
        foreach (var child in self.Children) child.FindChildrenByName(children, name, ignoreCase);
    }
}

public static class RectTransformExtensions
{
    public static void SetSize(this Engine.Canvases.AnchoredRect self, Vector2 size)
    {
        ArgumentNullException.ThrowIfNull(self);
        self.SetSize(0, size.X);
        self.SetSize(1, size.Y);
    }
}

public static class SceneExtensions
{
    /// <summary>Searches the root nodes only.</summary>
    public static T? FindRootComponent<T>(this Scene self) where T : class
    {
        foreach (var root in self.Roots)
            if (root.Get<T>() is { } found) return found;
        return null;
    }
}

public static class ObjectExtensions
{
    public static void Destroy(this EngineObject self)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        EngineObject.Destroy(self);
    }

    public static string GetNameWithoutClone(this EngineObject self)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        return self.Name.Replace("(Clone)", "");
    }
}
