/*
 * Lists the pieces of the art and sound build, each with a name, a source text, a maker and a
 * weight of work. ArtBuilder hashes the source together with its shared text (this program's
 * version, content/art and the styles) and names the group's folder after the result. It runs the
 * maker only when that folder does not stand finished. So a source must hold whatever else the
 * maker depends on, or a change there would leave old files in use. Names must differ, as they
 * tell folders apart and are what ZORV_DRAW is matched against.
 */
namespace Zorv.ContentBuilder;

/// <summary>Everything that is drawn and played, cut into pieces that can be made side by side and kept apart.</summary>
public static class ArtGroups
{
    /// <summary>Files that the engine's own code writes are made anew when it changes.</summary>
    private static readonly string EngineCode = $"{typeof(Engine.AnimationClip).Module.ModuleVersionId}";

    /// <summary>
    /// Runs anew at each enumeration, so source texts are read then, while the makers run later and
    /// side by side.
    /// </summary>
    public static IEnumerable<ArtGroup> All()
    {
        // Each song is its own source, so an edit remakes that song alone.
        foreach (var song in Music.Files)
            yield return new("music-" + Path.GetFileNameWithoutExtension(song), File.ReadAllText(song),
                output => Music.Write(output, song), Work: 6);
        foreach (var song in SkillMusic.Files)
            yield return new("ex-music-" + Path.GetFileNameWithoutExtension(song), File.ReadAllText(song),
                output => SkillMusic.Write(output, song));
        // With an empty source only the shared text counts: this group is remade when the program,
        // content/art or the styles change.
        yield return new("sounds", "", Sounds.Write, Work: 5);
        // The title and the loading pictures show characters, so they follow the characters' descriptions.
        var cast = string.Concat(Character.All.Value.Select(who => who.Text));
        // The cast is the whole text of the character files, so even an edit outside [look]
        // remakes each group that lists it.
        yield return new("pictures", cast, Pictures.Fixed, Work: 7);
        foreach (var (name, _) in Scenery.All.Concat(Scenery.OfStories)) yield return new("place-" + name, "",
            output => Pictures.Place(output, name));
        // Scenes may be added from several threads because Output locks its list of lines.
        yield return new("grounds", "", static output => Parallel.ForEach(Stages.Scenes, scene => Pictures.Ground(output, scene)));
        yield return new("story-pictures", cast, StoryPictures.Write);
        yield return new("cards", "", static output =>
        {
            Pictures.PlacesOnCards(output);
            MenuPictures.Places(output);
        });
        foreach (var (name, hour) in Scenery.LobbyRooms) yield return new("lobby-" + name, "",
            output => output.Add("UI/Lobby/" + name, "png",
                Shapes.Picture(Scenery.Width, Scenery.Height, canvas => Scenery.LobbyRoom(canvas, hour))));
        for (var i = 1; i <= 5; i++)
        {
            // The makers run after the loop has ended, when the shared `i` is 6; the copy keeps 1
            // to 5 apart.
            var number = i;
            yield return new("loading-" + number, cast, output => Pictures.Loading(output, number));
        }
        foreach (var film in RecruitFilms.All)
            yield return new("film-" + film.Name, cast, output => RecruitFilms.Write(output, film), Work: 8);
        yield return new("screens", ScreenFiles.Source, ScreenFiles.Write);
        yield return new("animations", cast + EngineCode, Animations.Write);
        yield return new("dances", EngineCode, Dances.Write);
        yield return new("hits", "", RhythmSounds.Write);
        yield return new("covers", cast, RhythmPictures.Write);
        yield return new("listeners", cast + EngineCode, RhythmFigures.Write, Work: 4);
        yield return new("shooters", cast + EngineCode, ShootingFigures.Write);
        yield return new("shooting-pictures", cast, ShootingPictures.Write);
        yield return new("streets", string.Concat(StreetFile.Files.Select(File.ReadAllText)) + EngineCode, StreetFile.Write);
        yield return new("effects", cast + EngineCode, Effects.Write);
        yield return new("models", EngineCode, ModelFile.Places, Work: 6);
        yield return new("battle-objects", cast + EngineCode, BattleObjects.Write);
        yield return new("map-pieces", EngineCode, MapPieces.Write);
        yield return new("conquest-pieces", EngineCode, ConquestPieces.Write);
        yield return new("map-pictures", "", MapPictures.Write);
        yield return new("conquest-pictures", "", ConquestPieces.Photos);
        yield return new("photos", "", static output =>
        {
            Vehicles.Portraits(output);
            Trophies.Icons(output);
            CafeRoom.Photos(output);
        });
        // Only the numbers count here: a new look leaves the cafe as it is, a new or renumbered
        // character remakes it.
        yield return new("cafe", string.Concat(Character.All.Value.Select(static who => who.Number)) + EngineCode, CafeRoom.Write);
        yield return new("cafe-templates", CafeTables.Source, CafeRoom.TemplatePhotos);
        yield return new("surfaces", "", Surfaces.Write);
        yield return new("board", cast, BoardPieces.Write);
        yield return new("interface", "", output => Atlas.Write(output, Widgets.All().Concat(Icons.All()).Concat(RhythmPictures.Sprites())));
        foreach (var memory in MemoryPicture.Groups(EngineCode))
            yield return memory;
        foreach (var boss in Boss.All.Value)
            yield return new("boss-" + boss.Name, boss.Who.Text + string.Concat(boss.Scenes) + EngineCode, output =>
            {
                BossFiles.Write(output, boss);
                Sounds.Voices(output, boss.Who, boss.Name.Replace("_", ""));
            });
        foreach (var king in RaidPictures.Kings)
            yield return new("portrait-" + king.Id, king.Text, output =>
            {
                Pictures.Character(output, king);
                PortraitSkeleton.Write(output, king);
            }, Work: 2);
        // Two groups for each character, so that a change of the engine remakes the figure but not
        // the pictures and voices.
        foreach (var who in Character.All.Value)
        {
            yield return new("character-" + who.Id, who.Text + MemoryPicture.SourceOf(who), output =>
            {
                Pictures.Character(output, who);
                Sounds.Voices(output, who);
            }, Work: 5);
            yield return new("figure-" + who.Id, who.Text + EngineCode, output =>
            {
                PortraitSkeleton.Write(output, who);
                ModelFile.Figure(output, who);
                Objects.Figure(output, who);
                ExSceneFiles.Write(output, who);
                // Enemies are those with a "mask" in [look]. That line is part of the source text,
                // so adding it also remakes the figure, then without its cafe files.
                if (!who.IsEnemy)
                    CafeRoom.Figure(output, who);
            }, Work: 3);
        }
    }
}
