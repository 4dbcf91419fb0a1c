/*
 * Adds bulk data to a chat that already has the company. It creates 120 growers from 12 first and
 * 10 last names, puts them into one team with a channel for each crop, and then founds 60 city
 * teams. The growers come first because they are members of the one team and founders of the
 * others. `createCrowd` must run after the company's people exist, since it looks up `kofi`,
 * `maya` and others by username. Nothing is random, so each run picks the same names, looks and
 * crops.
 */
import type {Chat} from '../chat/chat';
import type {TeamRow, UserRow} from '../chat/db';
import {createChannel} from '../chat/rules/channels/channels';
import {createTeam, joinTeam} from '../chat/rules/teams';
import {createUser, getUserByUsername, setPicture} from '../chat/rules/users/users';
import {drawPortrait} from './files/portrait';
import {createLook, SAMPLE_PASSWORD} from './people';

const FIRST = 'Anna Bram Carla Dario Elin Farid Greta Hugo Iris Jonas Karin Luis'.split(' ');
const LAST = 'Aalto Berg Costa Duval Engel Fuchs Greco Hansen Ito Jansen'.split(' ');

/** 48 names. With the two default channels, the team has exactly one page of channels. */
const CROPS =
    'tomatoes peppers aubergines cucumbers pumpkins courgettes beans peas lentils carrots beetroot radishes turnips parsnips potatoes onions garlic leeks shallots asparagus artichokes fennel celery spinach chard lettuce rocket cabbage kale broccoli cauliflower sprouts kohlrabi basil thyme rosemary sage mint parsley dill coriander strawberries raspberries currants gooseberries apples pears plums'.split(
        ' ',
    );

const CITIES =
    'Aarhus Antwerp Athens Basel Bergen Bilbao Bologna Bonn Bordeaux Bremen Brno Cork Dijon Dresden Dublin Essen Faro Florence Freiburg Galway Gdansk Geneva Genoa Ghent Graz Groningen Helsinki Kaunas Krakow Leiden Leipzig Lille Linz Ljubljana Lund Lyon Malmo Mainz Nantes Odense Oslo Ostrava Oulu Padua Porto Prague Riga Rostock Rouen Seville Split Tallinn Tampere Tartu Turin Turku Utrecht Vienna Vilnius Zurich'.split(
        ' ',
    );

/**
 * The five lists from here to `WALLS` are read with the same number, and their different lengths
 * mix the looks. `COLORS` and `WALLS` both have seven entries, so a hair colour comes with the
 * same wall each time.
 */
const SKINS = ['porcelain', 'peach', 'olive', 'tan', 'brown', 'dark'] as const;
const HAIR = ['short', 'bob', 'curly', 'side', 'long', 'buzz', 'waves', 'bun', 'ponytail'] as const;
const COLORS = ['brown', 'black', 'blond', 'grey', 'ginger', 'chestnut', 'white'] as const;
const SHIRTS = ['1c58d9', 'b5462f', '3d7a2e', '7a3e9d', 'f2b441'];
const WALLS = ['dfe8f7', 'f7e6cf', 'd9efe4', 'f3d9df', 'e6def5', 'e9e9ef', 'fdf0d5'];

/**
 * Wraps around at the end of the list: with six skins, number 10 gives index 4, `brown`. The cast
 * holds only for a list with entries and a whole number from 0 up.
 */
const getCyclic = <T>(list: readonly T[], i: number): T => list[i % list.length] as T;

/**
 * `i` selects the crop and all parts of the portrait. Bram Berg has number 10, so he grows
 * beetroot and has brown skin, a bob and grey hair.
 */
function createGrower(chat: Chat, first: string, last: string, i: number): UserRow {
    const user = createUser(chat, {
        username: `${first}.${last}`,
        password: SAMPLE_PASSWORD,
        first_name: first,
        last_name: last,
        position: `Grows ${getCyclic(CROPS, i)}`,
    });
    setPicture(
        chat,
        user,
        drawPortrait(
            createLook(
                getCyclic(SKINS, i),
                getCyclic(HAIR, i),
                getCyclic(COLORS, i),
                getCyclic(SHIRTS, i),
                getCyclic(WALLS, i),
            ),
        ),
    );
    return user;
}

function createCommunity(chat: Chat, members: readonly UserRow[]): TeamRow {
    const founder = getUserByUsername(chat, 'kofi');
    const team = createTeam(chat, founder, {
        name: 'growers',
        display_name: 'Growers',
        description: 'Everybody who grows things with a Sprig',
    });
    for (const crop of CROPS) {
        const title = crop.charAt(0).toUpperCase() + crop.slice(1);
        // The plain crop is the channel's name, which has to differ within the team, so `CROPS`
        // must not repeat a word. Only the display name gets a capital.
        createChannel(chat, founder, {
            team_id: team.id,
            type: 'O',
            name: crop,
            display_name: title,
            purpose: `All about ${crop}`,
        });
    }
    for (const member of members) {
        joinTeam(chat, member, team);
    }
    return team;
}

/**
 * Creates so many users, channels and teams that lists have more than one page: a team of growers, and a team for each
 * city, which anyone can join. The user Nils is in no team.
 */
export function createCrowd(chat: Chat): void {
    // The number steps by 7 per first name and 3 per last name, so neighbours in the list look
    // different. It isn't unique: Dario Aalto (3 * 7) and Anna Hansen (7 * 3) both get 21, and
    // with it the same look and crop. Names stay unique because each pair occurs once.
    const growers = FIRST.flatMap((first, i) => LAST.map((last, j) => createGrower(chat, first, last, i * 7 + j * 3)));
    createCommunity(chat, [
        ...['maya', 'mats', 'yara', 'oskar'].map(name => getUserByUsername(chat, name)),
        ...growers,
    ]);
    // There are fewer cities than growers, so the first 60 growers found one team each.
    CITIES.forEach((city, i) => {
        const name = `growers-${city.toLowerCase()}`;
        createTeam(chat, getCyclic(growers, i), {name, display_name: `Growers in ${city}`});
    });
    createUser(chat, {username: 'nils', password: SAMPLE_PASSWORD, first_name: 'Nils', last_name: 'Novak'});
}
