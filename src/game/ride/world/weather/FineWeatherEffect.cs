using VelMora.Extensions;
using Vorel.Cameras;
using static Velmora.DayCycleController;

namespace Velmora;

/// <summary>Sun, moon and a lens flare on the sun. They move a short way in each time of day.</summary>
public class FineWeatherEffect : WeatherEffect
{
    const string LENS_FLARE_CAMERA_NAME = "PerspectiveCamera";

    [Record]
    public struct sSkyItemPositions(Node? start, Node? end)
    {
        [Stored] public Node? Start = start;
        [Stored] public Node? End = end;
    }

    [Stored] public Flare? m_LensFlare;
    [Stored] public float m_LensFlareDepth = 200;
    [Stored(IsShared = true)] public FloatDataDictionary m_LensFlareBrightness = new();
    [Stored] public Node? m_Sun, m_Moon;
    [Stored] public SkyPositionsDictionary m_SunPositions = new(), m_MoonPositions = new();
    [Stored] public Camera? m_LensFlareCamera;

    readonly List<Renderer> m_SunRenderers = [], m_MoonRenderers = [];

    public override void Initialize()
    {
        base.Initialize();
        if (m_Sun != null) m_Sun.FindAll(m_SunRenderers, includeInactive: true);
        if (m_Moon != null) m_Moon.FindAll(m_MoonRenderers, includeInactive: true);
        if (m_LensFlareCamera == null) m_LensFlareCamera = CameraManager.Current?[LENS_FLARE_CAMERA_NAME];
    }

    public override void DayCycleUpdate(eTimeOfDay timeOfDay, float timeOfDayRatio)
    {
        base.DayCycleUpdate(timeOfDay, timeOfDayRatio);
        float eased = 0.5f - 0.5f * MathF.Cos(MathF.PI * Math.Clamp(timeOfDayRatio, 0, 1));
        MoveSkyObject(m_Sun, m_SunPositions, timeOfDay, eased);
        MoveSkyObject(m_Moon, m_MoonPositions, timeOfDay, eased);
        UpdateLensFlarePosition();
    }

    static void MoveSkyObject(Node? item, SkyPositionsDictionary positions, eTimeOfDay timeOfDay, float ratio)
    {
        if (item == null) return;
        bool isUp = positions.TryGetValue(timeOfDay, out var marks) && marks.Start != null && marks.End != null;
        if (item.Active != isUp) item.Active = isUp;
        if (!isUp) return;
        item.Position = Vector3.Lerp(marks.Start!.Position, marks.End!.Position, ratio);
        item.LocalScale = Vector3.Lerp(marks.Start.LocalScale, marks.End.LocalScale, ratio);
    }

    /// <summary>Puts the flare on the line from the camera through the sun.</summary>
    protected virtual void UpdateLensFlarePosition()
    {
        if (m_LensFlare == null || m_LensFlareCamera == null) return;
        m_LensFlare.Enabled = m_Sun != null && m_Sun.Active;
        if (!m_LensFlare.Enabled) return;
        var cameraPosition = m_LensFlareCamera.Node.Position;
        var toSun = m_Sun!.Position - cameraPosition;
        m_LensFlare.Node.Position = cameraPosition + toSun * (toSun.Z > 0 ? m_LensFlareDepth / toSun.Z : 0);
    }

    bool TryGetFlareBrightness(out float brightness)
    {
        brightness = 0;
        return m_LensFlare != null && m_LensFlareBrightness.TryGetValue(m_CurrentTimeOfDay, out brightness);
    }

    void SetAlpha(float alpha)
    {
        FadeExtensions.SetRendererAlpha(m_SunRenderers, alpha, false);
        FadeExtensions.SetRendererAlpha(m_MoonRenderers, alpha, false);
    }

    public override void DayFadeUpdate(float ratio)
    {
        base.DayFadeUpdate(ratio);
        if (m_LensFlare == null || m_LensFlare.Brightness > 1) return;     // between two biomes it whites out the screen
        m_LensFlareBrightness.TryGetValue(m_PreviousTimeOfDay, out float from);
        m_LensFlareBrightness.TryGetValue(m_CurrentTimeOfDay, out float to);
        m_LensFlare.Brightness = Maths.Lerp(from, to, ratio);
    }

    protected override void FadeInUpdate(float ratio)
    {
        base.FadeInUpdate(ratio);
        if (TryGetFlareBrightness(out float full) && m_LensFlare!.Brightness < full) m_LensFlare.Brightness = Math.Clamp(ratio, 0, 1) * full;
        SetAlpha(ratio);
    }

    protected override void FadeOutUpdate(float ratio)
    {
        base.FadeOutUpdate(ratio);
        if (TryGetFlareBrightness(out float full)) m_LensFlare!.Brightness = MathF.Min(m_LensFlare.Brightness, full * (1 - Math.Clamp(ratio, 0, 1)));
        SetAlpha(1 - ratio);
    }

    protected override void OnFadeInDone()
    {
        if (TryGetFlareBrightness(out float full) && m_LensFlare!.Brightness <= full) m_LensFlare.Brightness = full;
        SetAlpha(1);
    }

    protected override void OnFadeOutDone()
    {
        if (m_LensFlare != null) m_LensFlare.Brightness = 0;
        SetAlpha(0);
    }
}

public class MistWeatherEffect : FineWeatherEffect
{
    protected override Vector3 ClampParticlePosition(Vector3 position) => position with { Y = PathHeightAt(position) + m_ParticleGroundOffset };
}

public sealed class SandStormWeatherEffect : MistWeatherEffect
{
    protected override Vector3 ClampParticlePosition(Vector3 position) =>
        position with { Y = MathF.Max(position.Y, PathHeightAt(position) + m_ParticleGroundOffset) };
}
