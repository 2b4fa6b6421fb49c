using Vorel.Types;

namespace Velmora;

/// <summary>Falls from above the road, and the faster the ride, the more from ahead.</summary>
public class RainWeatherEffect : WeatherEffect
{
    [Stored] public MinMaxFloat m_SystemRotationRange = new(90, 180);

    protected override void UpdateParticles()
    {
        float height = PathHeightAt(Node.Position) + m_ParticleSystemGroundOffset;
        float tilt = m_SystemRotationRange.Lerp(FrameUpdateVariables.MaxSpeed > 0 ? FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed : 0);
        foreach (var controller in m_ParticleSystemControllers)
        {
            if (controller.ParticleSystem is not { } particles) continue;
            particles.Node.Position = particles.Node.Position with { Y = height };
            particles.Node.LocalAngles = new(tilt, 0, 0);
        }
    }
}

/// <summary>Rain with lightning, which starts once the storm has faded in.</summary>
public sealed class StormWeatherEffect : RainWeatherEffect
{
    [Stored] public LightningController m_LightningController = null!;

    public override void Initialize()
    {
        base.Initialize();
        m_LightningController.Initialize();
    }

    public override void StopEffect(bool immediate, Action? onDone)
    {
        base.StopEffect(immediate, onDone);
        m_LightningController.StopLightning();
    }

    protected override void OnFadeInDone() => m_LightningController.StartLightning();
}
