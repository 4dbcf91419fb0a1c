import {useSyncExternalStore} from 'react';
import type {Form, FormState} from '@/model/forms/form';

export const useFormState = (form: Form): FormState => useSyncExternalStore(form.subscribe, form.getState);
