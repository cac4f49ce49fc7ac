/*
 * Plays the background noise of a place and cross-fades from one noise to the next. An
 * AmbientAudioEvent describes a change, and AmbientAudioPlayer.Play carries it out on a ring of
 * copied sources: it parks the current one, moves currentIndex on and fades the next one in. Each
 * Player remembers its running fade and that fade's type, so a fade must be stopped through
 * StopPrevRoutine before another starts on the same source.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>Begins, changes or ends the background noise of a place.</summary>
public sealed class AmbientAudioEvent : DataAsset
{
    public AmbientCommand Command { get; set; }
    public float CrossFadeDuration { get; set; } = 0.5f;
    public SoundClip? Clip { get; set; }
    public bool Loop { get; set; } = true;
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;

    public void SetAudioSource(SoundSource source)
    {
        source.Clip = Clip;
        SetAudioSourceExceptClip(source);
    }

    /// <summary>
    /// Leaves the clip alone, so CoAdjust can use it on a source that goes on playing.
    /// </summary>
    public void SetAudioSourceExceptClip(SoundSource source)
    {
        source.Loop = Loop;
        source.Volume = Volume;
        source.Pitch = Pitch;
    }
}

public enum AmbientCommand { Play, Stop }

/// <summary>Three sources in turn: a new noise fades in on the next while the last one fades out.</summary>
public sealed class AmbientAudioPlayer : MonoSingleton<AmbientAudioPlayer>
{
    private const int poolCount = 3;

    private readonly Player[] players = new Player[poolCount];
    private bool isInitialized;
    private int currentIndex;
    private AmbientAudioEvent? currentEvent;

    private enum FadeRoutineType { None, Outro, Intro, Adjust }

    private sealed class Player(SoundSource source)
    {
        public readonly SoundSource Source = source;
        public Routine? FadeRoutine;
        public FadeRoutineType Type;
    }

    /// <summary>After the sound manager has its templates.</summary>
    public void Initialize()
    {
        // Without a template isInitialized stays false, so the next Play tries again.
        if (isInitialized || SoundManager.Instance.DefaultAmbienceSource is not SoundSource template || template == null)
            return;
        template.PlayOnEnable = false;
        for (var i = 0; i < poolCount; i++)
        {
            players[i] = new(SceneObject.Instantiate(template, Transform));
            players[i].Source.SceneObject.SetActive(false);
        }
        isInitialized = true;
        currentIndex = 0;
        currentEvent = null;
    }

    public void Play(AmbientAudioEvent evt)
    {
        if (evt == currentEvent)
            return;
        if (evt.Command == AmbientCommand.Stop)
        {
            Stop(evt.CrossFadeDuration);
            // Stop clears currentEvent, so this must come after it; otherwise the same stop event
            // would be carried out again when repeated.
            currentEvent = evt;
            return;
        }
        Initialize();
        if (!isInitialized)
            return;
        var player = players[currentIndex];
        // An older fade left running would go on writing the volume against the new one.
        StopPrevRoutine(player);
        // The same clip is not restarted; only its volume and pitch glide to the new values.
        if (player.Source.IsPlaying && ReferenceEquals(player.Source.Clip, evt.Clip))
        {
            Run(player, FadeRoutineType.Adjust, CoAdjust(player, evt));
            return;
        }
        Park(player, evt.CrossFadeDuration);
        AdvanceCurrentIndex();
        player = players[currentIndex];
        // The next source may still be fading out. From the start, events A, B, C and D with
        // different clips use sources 1, 2, 0 and 1, so D cuts off what is left of A.
        StopPrevRoutine(player);
        player.Source.SceneObject.SetActive(true);
        player.Source.Stop();
        evt.SetAudioSource(player.Source);
        // SetAudioSource has just set the full volume; without this the noise would start loud and
        // CoFade would find nothing to raise.
        player.Source.Volume = 0;
        player.Source.Play();
        Run(player, FadeRoutineType.Intro, CoFade(player, evt.Volume, evt.CrossFadeDuration));
        currentEvent = evt;
    }

    public void Stop(float fadeOutDuration)
    {
        if (!isInitialized)
            return;
        // Sources already fading out are left alone, or their fade would begin anew and last
        // longer.
        foreach (var player in players.Where(static player => player.Type != FadeRoutineType.Outro))
        {
            StopPrevRoutine(player);
            Park(player, fadeOutDuration);
        }
        currentEvent = null;
        // Moves off the source that fades out, so a following Play starts its clip afresh instead
        // of adjusting the fading one.
        AdvanceCurrentIndex();
    }

    public void AdvanceCurrentIndex() => currentIndex = (currentIndex + 1) % poolCount;

    private void StopPrevRoutine(Player player)
    {
        StopRoutine(player.FadeRoutine);
        player.FadeRoutine = null;
        player.Type = FadeRoutineType.None;
    }

    private void Run(Player player, FadeRoutineType type, IEnumerator fade)
    {
        // Set before the start, because a fade without length ends inside StartRoutine and resets
        // the type; set afterwards, a stale Outro would make Stop skip this source.
        player.Type = type;
        var routine = StartRoutine(fade);
        // A fade without length is over already.
        if (routine is { IsDone: false })
            player.FadeRoutine = routine;
    }

    private void Park(Player player, float duration)
    {
        if (player.Source.SceneObject.ActiveInHierarchy && player.Source.IsPlaying)
            Run(player, FadeRoutineType.Outro, CoPark(player, duration));
    }

    private IEnumerator CoPark(Player player, float duration)
    {
        yield return CoFade(player, 0, duration);
        player.Source.Stop();
        player.Source.SceneObject.SetActive(false);
    }

    private static IEnumerator CoAdjust(Player player, AmbientAudioEvent evt)
    {
        var (volume, pitch) = (player.Source.Volume, player.Source.Pitch);
        // With a duration of zero the loop is skipped, so nothing is divided by zero, and the
        // final values are set below.
        for (var elapsed = 0f; elapsed < evt.CrossFadeDuration; elapsed += Time.Delta)
        {
            var share = elapsed / evt.CrossFadeDuration;
            player.Source.Volume = volume + (evt.Volume - volume) * share;
            player.Source.Pitch = pitch + (evt.Pitch - pitch) * share;
            yield return null;
        }
        evt.SetAudioSourceExceptClip(player.Source);
        player.FadeRoutine = null;
        player.Type = FadeRoutineType.None;
    }

    /// <summary>In game time: fades stand still while the game does.</summary>
    private static IEnumerator CoFade(Player player, float to, float duration)
    {
        // Starts from the present volume, so an interrupted fade continues without a jump: from
        // 0.4 to 1 in 0.5 seconds, it stands at 0.7 after 0.25.
        var from = player.Source.Volume;
        for (var elapsed = 0f; from != to && elapsed < duration; elapsed += Time.Delta)
        {
            player.Source.Volume = from + elapsed / duration * (to - from);
            yield return null;
        }
        player.Source.Volume = to;
        player.FadeRoutine = null;
        player.Type = FadeRoutineType.None;
    }
}
