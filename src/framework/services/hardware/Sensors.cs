namespace Vorel.Hardware.Devices;

// Sensors of mobile devices. Desktops have none, so callers get null and have to do without.

public readonly record struct AccelerationEvent(Vector3 Acceleration, float DeltaTime);

public interface IAccelerometer
{
    Vector3 Acceleration { get; }
    int EventCount { get; }
    IReadOnlyList<AccelerationEvent> Events { get; }
    AccelerationEvent GetEvent(int index);
}

public enum BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full }

public interface IBattery
{
    float Level { get; }                                                                  // 0 to 1
    BatteryStatus Status { get; }
}

public interface ICamera
{
    IReadOnlyList<(int width, int height)> AvailableResolutions { get; }
    string? DepthCameraName { get; }
    bool IsAutoFocusPointSupported { get; }
    bool IsFrontFacing { get; }
    string Kind { get; }
    string Name { get; }
}

public interface ICompass
{
    float HeadingAccuracy { get; }
    bool IsEnabled { get; set; }
    float MagneticHeading { get; }
    Vector3 RawVector { get; }
    double Timestamp { get; }
    float TrueHeading { get; }
}

public interface IGyroscope
{
    Quaternion Attitude { get; }
    bool IsEnabled { get; set; }
    Vector3 Gravity { get; }
    Vector3 RotationRate { get; }
    Vector3 RotationRateUnbiased { get; }
    float UpdateInterval { get; set; }
    Vector3 UserAcceleration { get; }
}

public interface IMicrophone
{
    Sound? Audio { get; }
    bool IsRecording { get; }
    int RecordingPosition { get; }
    void GetFrequencyRange(out int min, out int max);
    void StartRecording(bool isLooping, int length, int sampleRate);
    void StopRecording(bool discardAudio);
}
