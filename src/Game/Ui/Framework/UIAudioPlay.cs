/*
 * Loads a sound and its mixer group on the first play and plays the sound once through
 * soundSource. OnEnable starts this when playEnable is set, and others may call Play. The loaded
 * sound is kept for further plays until OnDisable releases it, so the next play after that loads
 * again.
 */
using System.Collections;

namespace Zorv.Ui;

/// <summary>Plays one sound when its object appears, or when a screen asks.</summary>
public sealed class UIAudioPlay : Behaviour
{
    public string soundAsset = "", mixerGroupAsset = "";
    public float volume = 1, pitch = 1, delay;
    public bool playEnable = true;
    public SoundSource? soundSource;

    private SoundClip? loadedSound;
    private SoundGroup? loadedMixerGroup;

    protected override void OnCreate()
    {
        if (soundSource == null)
            soundSource = GetOrAddComponent<SoundSource>();
        // Otherwise the source could start by itself, past the delay and the checks in co_Play.
        soundSource.PlayOnEnable = false;
    }

    protected override void OnEnable()
    {
        if (playEnable && ValidData)
            Play();
    }

    protected override void OnDisable()
    {
        if (loadedSound != null)
            ResourceService.Release(soundAsset);
        loadedSound = null;
        loadedMixerGroup = null;
    }

    public void Play() => StartRoutine(co_Play());

    private bool ValidData => soundAsset != "" && mixerGroupAsset != "";

    private IEnumerator co_Play()
    {
        if (loadedSound == null || loadedMixerGroup == null)
            yield return co_Load();
        // Loading may have brought nothing; then the play ends silently.
        if (loadedSound == null || loadedMixerGroup == null || soundSource == null)
            yield break;
        // Counted after loading, so a first play comes later than delay alone.
        if (delay > 0)
            yield return new WaitSeconds(delay);
        soundSource.Group = loadedMixerGroup;
        soundSource.Pitch = pitch;
        soundSource.PlayOneShot(loadedSound, volume);
    }

    private IEnumerator co_Load()
    {
        if (!ValidData)
            yield break;
        // Takes the first match; without a mixer or a match it stays null and co_Play gives up.
        loadedMixerGroup = SoundMixer.Main?.FindGroups(mixerGroupAsset).FirstOrDefault();
        // Kept in the callback: it is released with this object, also when the routine ends before it comes.
        yield return new Answer(done => ResourceService.LoadAsync<SoundClip>(soundAsset, clip =>
        {
            loadedSound = clip;
            done();
        }));
    }
}
