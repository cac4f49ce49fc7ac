/*
 * Plays a character's voice lines and decides which may cut another; a lower priority number is
 * more important. VoicePlayer asks CanPlay, stops the current line, fills a source object and
 * starts its CoProgress. That waits out the delay, plays, and ends in Reset. It tells
 * BattleVoiceController of start and end, and reads the best current priority from it in each
 * frame to turn itself down.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>One spoken line on one source.</summary>
public sealed class VoiceSourceObject : AudioSourceBase
{
    public VoicePlayInfo? VoicePlayInfo { get; set; }

    /// <summary>Lowered for a more important line, until this one ends.</summary>
    public bool TurnedDown { get; private set; }

    public override bool CanUse => EngineSource != null && !EngineSource.IsPlaying;

    public void TurnDownVolume()
    {
        TurnedDown = true;
        // Reckoned from the line's own volume, so repeated calls don't lower it further: 0.8 at a
        // rate of 0.5 stays 0.4.
        if (VoicePlayInfo != null && EngineSource != null)
            EngineSource.Volume = VoicePlayInfo.Volume * BattleVoiceController.Instance.TurnDounwVolumeRate;
    }

    public void UpdateVolume()
    {
        if (VoicePlayInfo != null && !TurnedDown && BattleVoiceController.Instance.CurrentBestPriority < VoicePlayInfo.Priority)
            TurnDownVolume();
    }

    public override void Reset()
    {
        base.Reset();
        // The controller is told before VoicePlayInfo is cleared, so it can still see which line
        // ended. It may already be gone when a scene closes.
        if (BattleVoiceController.IsAlive)
            BattleVoiceController.Instance.OnStoped(this);
        VoicePlayInfo = null;
        TurnedDown = false;
    }

    public override IEnumerator CoProgress()
    {
        State = AudioSourceStates.Delay;
        for (; Delay > 0; Delay -= Time.Delta)
        {
            UpdateVolume();
            yield return null;
        }
        BattleVoiceController.Instance.OnPlayed(this);
        if (EngineSource != null)
        {
            EngineSource.Priority = VoicePlayInfo?.Priority ?? 0;
            EngineSource.Stop();
            EngineSource.Play();
        }
        State = AudioSourceStates.Playing;
        // Waits a frame before the first test, so the source has had time to start.
        do
        {
            yield return null;
            UpdateVolume();
        }
        while (IsUnderWay);
        Reset();
    }
}

/// <summary>Lets one character say one line at a time. A new one must be more important than the one it cuts.</summary>
public sealed class VoicePlayer : BasePlayer<VoiceSourceObject>
{
    public override SoundSource? LoadDefaultAudioSource() => SoundManager.Instance.DefaultVoiceSource;

    /// <summary>A line that was cut off by hiding its speaker would count as spoken for ever.</summary>
    protected override void OnDisable() => StopImmediate();

    /// <summary>
    /// A line that still waits for its delay counts as well, and so can block or be cut.
    /// </summary>
    private IEnumerable<VoiceSourceObject> Speaking =>
        SourceObjects.Where(static made => made.State is AudioSourceStates.Delay or AudioSourceStates.Playing);

    public void PlayVoice(string file, float volume) => MediaService.LoadVoiceAsync(file, clip =>
    {
        if (this != null)
            PlayVoice(new VoicePlayInfo { SoundClip = clip, Volume = volume });
    });

    public void PlayVoice(VoicePlayInfo voiceInfo)
    {
        var made = GetSourceObject();
        if (!CanPlay(voiceInfo))
            return;
        // The fields are filled after the stop, because a Reset clears VoicePlayInfo.
        StopImmediate();
        made.EngineSource!.Clip = voiceInfo.SoundClip;
        made.EngineSource.Volume = voiceInfo.Volume;
        made.VoicePlayInfo = voiceInfo;
        made.StartProgress(voiceInfo.Delay);
    }

    /// <summary>
    /// Against a line of priority 3, a 2 may play and another 3 may not. With nobody speaking, any
    /// line may.
    /// </summary>
    public bool CanPlay(VoicePlayInfo voicePlayInfo) => Speaking.All(made => made.VoicePlayInfo?.Priority > voicePlayInfo.Priority);

    public bool IsPlaying() => SourceObjects.Exists(static made => made.State == AudioSourceStates.Playing);

    public void TurnDownVolume() => Speaking.FirstOrDefault()?.TurnDownVolume();

    public VoiceSourceObject? FindRowPriorityObjectOnPlay(VoicePlayInfo voicePlayInfo) =>
        Speaking.FirstOrDefault(made => made.VoicePlayInfo?.Priority > voicePlayInfo.Priority);
}
