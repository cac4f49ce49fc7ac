namespace Zorv.Assets;

/// <summary>What is heard when a figure's animator enters a state, or reports a shot. Battles and the section shooter have a table each.</summary>
public sealed record StateSounds(string[] Clips, uint[] Voices, string VoiceNamePrefix, float Delay, float Volume, int Priority,
    bool IgnoreInterruptDelay, bool IgnoreInterruptPlay)
{
    /// <summary>Null for a controller that is silent.</summary>
    public static Dictionary<uint, StateSounds>? OfBattle(string controllerName) =>
        DataManager.Get<AudioData>()?.GetAniStateAudioTable(controllerName)
            ?.ToDictionary(static state => state.Key, static state => Of(state.Value));

    public static Dictionary<uint, StateSounds>? OfShooter(string controllerName) =>
        MiniGameShootingData.Load().GetAniStateAudioTable(controllerName)
            ?.ToDictionary(static state => state.Key, static state => Of(state.Value));

    private static StateSounds Of(AudioAnimatorExcel row) =>
        new([.. Enumerable.Range(0, row.AudioClipPathLength).Select(row.AudioClipPath)], row.GetVoiceHashArray() ?? [],
            row.VoiceNamePrefix ?? "", row.Delay, row.Volume, row.AudioPriority, row.IgnoreInterruptDelay, row.IgnoreInterruptPlay);

    private static StateSounds Of(MiniGameAudioAnimatorExcel row) =>
        new([.. Enumerable.Range(0, row.AudioClipPathLength).Select(row.AudioClipPath)], row.GetVoiceHashArray() ?? [],
            row.VoiceNamePrefix ?? "", row.Delay, row.Volume, row.AudioPriority, row.IgnoreInterruptDelay, row.IgnoreInterruptPlay);
}
