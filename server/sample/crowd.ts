import type {Chat} from '../chat/chat';
import type {TeamRow, UserRow} from '../chat/db';
import {createChannel} from '../chat/rules/channels/channels';
import {createTeam, joinTeam} from '../chat/rules/teams';
import {createUser, setPicture, userNamed} from '../chat/rules/users/users';
import {portrait} from './files/portrait';
import {look, SAMPLE_PASSWORD} from './people';

const FIRST = 'Anna Bram Carla Dario Elin Farid Greta Hugo Iris Jonas Karin Luis'.split(' ');
const LAST = 'Aalto Berg Costa Duval Engel Fuchs Greco Hansen Ito Jansen'.split(' ');

/** With the two channels that every team has, as many as a client asks for at once. */
const CROPS =
    'tomatoes peppers aubergines cucumbers pumpkins courgettes beans peas lentils carrots beetroot radishes turnips parsnips potatoes onions garlic leeks shallots asparagus artichokes fennel celery spinach chard lettuce rocket cabbage kale broccoli cauliflower sprouts kohlrabi basil thyme rosemary sage mint parsley dill coriander strawberries raspberries currants gooseberries apples pears plums'.split(
        ' ',
    );

const CITIES =
    'Aarhus Antwerp Athens Basel Bergen Bilbao Bologna Bonn Bordeaux Bremen Brno Cork Dijon Dresden Dublin Essen Faro Florence Freiburg Galway Gdansk Geneva Genoa Ghent Graz Groningen Helsinki Kaunas Krakow Leiden Leipzig Lille Linz Ljubljana Lund Lyon Malmo Mainz Nantes Odense Oslo Ostrava Oulu Padua Porto Prague Riga Rostock Rouen Seville Split Tallinn Tampere Tartu Turin Turku Utrecht Vienna Vilnius Zurich'.split(
        ' ',
    );

const SKINS = ['porcelain', 'peach', 'olive', 'tan', 'brown', 'dark'] as const;
const HAIR = ['short', 'bob', 'curly', 'side', 'long', 'buzz', 'waves', 'bun', 'ponytail'] as const;
const COLORS = ['brown', 'black', 'blond', 'grey', 'ginger', 'chestnut', 'white'] as const;
const SHIRTS = ['1c58d9', 'b5462f', '3d7a2e', '7a3e9d', 'f2b441'];
const WALLS = ['dfe8f7', 'f7e6cf', 'd9efe4', 'f3d9df', 'e6def5', 'e9e9ef', 'fdf0d5'];

const pick = <T>(list: readonly T[], i: number): T => list[i % list.length] as T;

function createGrower(chat: Chat, first: string, last: string, i: number): UserRow {
    const user = createUser(chat, {
        username: `${first}.${last}`,
        password: SAMPLE_PASSWORD,
        first_name: first,
        last_name: last,
        position: `Grows ${pick(CROPS, i)}`,
    });
    setPicture(
        chat,
        user,
        portrait(look(pick(SKINS, i), pick(HAIR, i), pick(COLORS, i), pick(SHIRTS, i), pick(WALLS, i))),
    );
    return user;
}

function createCommunity(chat: Chat, members: readonly UserRow[]): TeamRow {
    const founder = userNamed(chat, 'kofi');
    const team = createTeam(chat, founder, {
        name: 'growers',
        display_name: 'Growers',
        description: 'Everybody who grows things with a Sprig',
    });
    for (const crop of CROPS) {
        const title = crop.charAt(0).toUpperCase() + crop.slice(1);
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
 * People, channels and teams in numbers that fill more than one page of every list: a team of growers, and one for each
 * of many cities that anybody may join. Nils has just signed up and is in no team at all.
 */
export function gatherCrowd(chat: Chat): void {
    const growers = FIRST.flatMap((first, i) => LAST.map((last, j) => createGrower(chat, first, last, i * 7 + j * 3)));
    createCommunity(chat, [...['maya', 'mats', 'yara', 'oskar'].map(name => userNamed(chat, name)), ...growers]);
    CITIES.forEach((city, i) => {
        const name = `growers-${city.toLowerCase()}`;
        createTeam(chat, pick(growers, i), {name, display_name: `Growers in ${city}`});
    });
    createUser(chat, {username: 'nils', password: SAMPLE_PASSWORD, first_name: 'Nils', last_name: 'Novak'});
}
