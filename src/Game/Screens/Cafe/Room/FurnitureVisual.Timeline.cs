/*
 * Plays on a piece's timeline the tracks that fit the students seated at it. InitDirector sorts
 * the tracks once by name into the idle one, those for a required group and those for a single
 * student, then starts the idle state. PlayInteraction later stops the director, mutes or opens
 * the sorted tracks through Show, and plays again. Without a director it does nothing.
 */
using System.Globalization;

namespace Zorv.Screens;

using Seats = Dictionary<FurnitureObject.FurnitureTimelineType, List<CafeCharacter>>;

// What students do with the piece: a timeline with a track of its own for those that use it, named by their ids.
public sealed partial class FurnitureVisual
{
    private const string IdleTrack = "object_idle", RequiredTracks = "requiredtrack_";

    private static readonly (string Start, FurnitureObject.FurnitureTimelineType Type)[] singleTracks =
    [
        ("addtrack_", FurnitureObject.FurnitureTimelineType.Add), ("maketrack_", FurnitureObject.FurnitureTimelineType.Make),
        ("onlytrack_", FurnitureObject.FurnitureTimelineType.Only),
    ];

    private TimelineDirector? rootDirector;
    private TimelineTrack? furnitureIdleTrack;
    /// <summary>
    /// Characters is kept in ascending order, which the comparison in PlayInteraction relies on.
    /// </summary>
    private readonly List<(long[] Characters, TimelineTrack Track)> reqCharacterTracks = [];
    private readonly List<(FurnitureObject.FurnitureTimelineType Type, long Character, TimelineTrack Track)> singleCharacterTracks = [];

    /// <summary>Whether there is anything to do with it.</summary>
    public bool CanAttach => reqCharacterTracks.Count + singleCharacterTracks.Count > 0;

    private void InitDirector()
    {
        rootDirector = GetComponent<TimelineDirector>();
        if (rootDirector is not { Timeline: Timeline timeline })
            return;
        foreach (var track in timeline.Tracks)
        {
            var name = track.Name.ToLowerInvariant();
            if (name == IdleTrack)
            {
                furnitureIdleTrack = track;
            }
            else if (name.StartsWith(RequiredTracks, StringComparison.Ordinal))
            {
                // "RequiredTrack_20_7" becomes the ids 7 and 20. Parts that are not numbers give
                // null and are dropped by OfType.
                reqCharacterTracks.Add(([.. name[RequiredTracks.Length..].Split('_').Select(IdOf).OfType<long>().Order()], track));
            }
            else
            {
                foreach (var (start, type) in singleTracks)
                    if (name.StartsWith(start, StringComparison.Ordinal) && IdOf(name[start.Length..]) is long id)
                        singleCharacterTracks.Add((type, id, track));
            }
        }
        PlayIdle();
    }

    private static long? IdOf(string text) => long.TryParse(text, CultureInfo.InvariantCulture, out var id) ? id : null;

    public void PlayIdle() => PlayInteraction(null);

    /// <summary>Null when it is left alone.</summary>
    public void PlayInteraction(Seats? characters)
    {
        if (rootDirector == null)
            return;
        rootDirector.Stop();
        // The empty list opens the idle track with nobody to bind, while null mutes it. Only a
        // null argument brings the idle track back, not an empty set of seats.
        Show(furnitureIdleTrack, characters == null ? [] : null);
        var required = characters?.GetValueOrDefault(FurnitureObject.FurnitureTimelineType.Req);
        // Sorted like the ids of the tracks, so the order of seating doesn't matter: students 20
        // and 7 match a track for 7 and 20, but not one for 7, 20 and 31.
        long[]? ids = required == null ? null : [.. required.Select(static student => student.UniqueId).Order()];
        foreach (var (wanted, track) in reqCharacterTracks)
            Show(track, ids != null && ids.AsSpan().SequenceEqual(wanted) ? required : null);
        // Opens when the named student is among those seated for the same type; the whole list is
        // passed on so that nested tracks can find their students.
        foreach (var (type, id, track) in singleCharacterTracks)
            Show(track, characters?.GetValueOrDefault(type) is List<CafeCharacter> seated
                && seated.Exists(student => student.UniqueId == id) ? seated : null);
        rootDirector.Play();
    }

    /// <summary>Null mutes the track. Tracks nested in it move the students whose ids they bear.</summary>
    private void Show(TimelineTrack? track, List<CafeCharacter>? characters)
    {
        if (track == null)
            return;
        rootDirector!.Mute(track, characters == null);
        // Nested tracks are muted along with their parent. One named by an id is bound to that
        // student, or to null if the student is absent; other names keep their binding.
        foreach (var part in track.Nested)
        {
            rootDirector.Mute(part, characters == null);
            if (IdOf(part.Name) is long id)
                rootDirector.Bind(part, characters?.Find(student => student.UniqueId == id));
        }
    }
}
