namespace Zorv.Assets;

/// <summary>What is heard when a figure's animator enters a state, or reports a shot. Battles and the section shooter have a table each.</summary>
public sealed record StateSounds(string[] Clips, uint[] Voices, string VoiceNamePrefix, float Delay, float Volume, int Priority,
    bool IgnoreInterruptDelay, bool IgnoreInterruptPlay)
{
    /// <summary>Null for a controller that is silent.</summary>
    public static Dictionary<uint, StateSounds>? OfBattle(string controllerName) =>
        DataManager.Get<AudioData>()?.GetAniStateAudioTable(controllerName)?.ToDictionary(static state => state.Key, static state =>
        {
            var row = state.Value;
            return new StateSounds([.. Enumerable.Range(0, row.AudioClipPathLength).Select(i => row.AudioClipPath(i))],
                [.. Enumerable.Range(0, row.VoiceHashLength).Select(i => row.VoiceHash(i))], row.VoiceNamePrefix ?? "", row.Delay, row.Volume,
                row.AudioPriority, row.IgnoreInterruptDelay, row.IgnoreInterruptPlay);
        });

    public static Dictionary<uint, StateSounds>? OfShooter(string controllerName) =>
        MiniGameShootingData.Load().GetAniStateAudioTable(controllerName)?.ToDictionary(static state => state.Key, static state =>
        {
            var row = state.Value;
            return new StateSounds([.. Enumerable.Range(0, row.AudioClipPathLength).Select(i => row.AudioClipPath(i))],
                [.. Enumerable.Range(0, row.VoiceHashLength).Select(i => row.VoiceHash(i))], row.VoiceNamePrefix ?? "", row.Delay, row.Volume,
                row.AudioPriority, row.IgnoreInterruptDelay, row.IgnoreInterruptPlay);
        });
}
